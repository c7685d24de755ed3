import { Button } from 'antd';
import { useRef } from 'react';
import { type ChannelType, lookUp } from '../../../shared/records';
import { CloudDriveIcon, FileIcon, FindChatContentIcon, ImageIcon } from '../../icons';
import { useSession } from '../../services/session';
import { Toast } from '../../services/toast';
import { WindowManager } from '../../services/windowManager';
import { type ActiveChannel, useAppState } from '../../store';
import { useText } from '../../texts';
import { IconButton } from '../../widgets/IconButton';
import { EmojiSelector } from '../editor';
import { useOwnText } from '../texts';
import { ScreenshotTool } from './ScreenshotTool';

type TakeFiles = (files: readonly File[]) => void;

interface FileToolProps {
  title: string;
  Icon: typeof FileIcon;
  disabled: boolean;
  accept?: string;
  refuseFiles(): boolean;
  onPick: TakeFiles;
}

/** A button that lets the user choose a file. */
function FileTool({ accept, refuseFiles, onPick, ...tool }: FileToolProps) {
  const input = useRef<HTMLInputElement>(null);
  return (
    <>
      <IconButton color="--Ic04" {...tool} onClick={() => refuseFiles() || input.current?.click()} />
      <input
        ref={input}
        type="file"
        hidden
        accept={accept}
        onChange={({ target }) => {
          onPick([...(target.files ?? [])]);
          target.value = ''; // otherwise choosing the same file again would have no effect
        }}
      />
    </>
  );
}

interface ToolsProps {
  channel: ActiveChannel;
  isMuted: boolean;
  /** If the text can't be sent together with files, tells the user so and answers true. */
  refuseFiles(): boolean;
  onEmoji(name: string): void;
  onPicture: TakeFiles;
  onFile: TakeFiles;
  onDrive(): void;
  onScreenshot(source: string): void;
  /**
   * Switches to messages for some members in groups, and to messages that are deleted after reading in direct
   * conversations.
   */
  onMode(): void;
}

/** The buttons above the text: emojis, pictures, files, screenshots, and other ways to send it. */
export function Tools({ channel, isMuted, refuseFiles, ...on }: ToolsProps) {
  const text = useText();
  const ownText = useOwnText();
  const { enable_image_send, enable_file_send } = useSession(({ config }) => config);
  const hasDrive = useAppState(({ tabs }) => tabs.navList.some(({ uri }) => uri === 'native://drive'));
  const modes: Partial<Record<ChannelType, string>> = {
    GROUP: text('whisper'),
    DIRECT: text('burnAfterReading'),
  };
  const mode = lookUp(modes, channel.type);
  return (
    // Keeps a click from taking the keyboard from the text.
    // biome-ignore lint/a11y/noStaticElementInteractions: its buttons do what there is to do
    <div className="composer-tools" onMouseDown={event => event.preventDefault()}>
      <EmojiSelector isDisabled={isMuted} onSelect={on.onEmoji} />
      {enable_image_send !== 0 && (
        <FileTool
          title={text('sendImage')}
          Icon={ImageIcon}
          accept="image/*"
          disabled={isMuted}
          refuseFiles={refuseFiles}
          onPick={on.onPicture}
        />
      )}
      {enable_file_send !== 0 && (
        <FileTool
          title={text('sendFile')}
          Icon={FileIcon}
          disabled={isMuted}
          refuseFiles={refuseFiles}
          onPick={on.onFile}
        />
      )}
      {enable_file_send !== 0 && hasDrive && (
        <IconButton
          color="--Ic04"
          title={ownText('sendFromDrive')}
          Icon={CloudDriveIcon}
          disabled={isMuted}
          onClick={on.onDrive}
        />
      )}
      {enable_image_send !== 0 && (
        <ScreenshotTool channel={channel.id} isDisabled={isMuted} onTaken={on.onScreenshot} />
      )}
      <IconButton
        color="--Ic04"
        title={text('chatRecords')}
        Icon={FindChatContentIcon}
        onClick={() => void WindowManager.open('chatHistory', channel)}
      />
      {mode && (
        <Button type="text" onClick={() => (isMuted ? Toast.showTextWithKey('allMembersMuted') : on.onMode())}>
          {mode}
        </Button>
      )}
    </div>
  );
}
