import { Checkbox } from 'antd';
import { useEffect, useEffectEvent, useState } from 'react';
import { desktop } from '../../../desktop/page';
import { DropdownCollapseIcon, DropdownExpandIcon, ScreenshotIcon } from '../../icons';
import { getMyLocalConfig, setMyLocalConfig } from '../../services/session';
import { ShortcutKeyManager } from '../../services/shortcutKeys';
import { fileAddress } from '../../services/utils/files';
import { useText } from '../../texts';
import { IconButton } from '../../widgets/IconButton';
import { ToolPopover } from '../editor';
import { useOwnText } from '../texts';

interface ScreenshotToolProps {
  channel: string;
  isDisabled: boolean;
  onTaken(source: string): void;
}

/** Takes a screenshot when the button or the user's shortcut is pressed, and inserts it into the text. */
export function ScreenshotTool({ channel, isDisabled, onTaken }: ScreenshotToolProps) {
  const text = useText();
  const ownText = useOwnText();
  const [isOpen, setOpen] = useState(false);
  const [isHidden, setHidden] = useState(getMyLocalConfig()?.autoHiddenWhenCapture === true);
  const take = useEffectEvent(onTaken);
  useEffect(() => desktop.on('pasteScreenshot', ({ path }) => take(fileAddress(path))), []);
  useEffect(() => desktop.tell('changeAutoHiddenWhenCapture', { autoHidden: isHidden }), [isHidden]);

  const { getDisplayShortcutValue, getScreenshotShortcutKey } = ShortcutKeyManager;
  const title = text('screenshotTitle', { screenshot: getDisplayShortcutValue(getScreenshotShortcutKey().value) });
  const choice = (
    <Checkbox
      checked={isHidden}
      onChange={({ target: { checked } }) => {
        setMyLocalConfig({ ...getMyLocalConfig(), autoHiddenWhenCapture: checked });
        setHidden(checked);
        setOpen(false);
      }}
    >
      {text('hideWindowForScreenshot')}
    </Checkbox>
  );
  const Arrow = isOpen ? DropdownCollapseIcon : DropdownExpandIcon;
  return (
    <span className="composer-screenshot">
      <IconButton
        color="--Ic04"
        title={title}
        Icon={ScreenshotIcon}
        disabled={isDisabled}
        onClick={() => desktop.tell('captureScreen', { cid: channel })}
      />
      <ToolPopover content={choice} isOpen={isOpen} setOpen={setOpen}>
        <IconButton
          color="--Ic04"
          title={ownText('screenshotOptions')}
          Icon={Arrow}
          disabled={isDisabled}
          aria-expanded={isOpen}
          onMouseDown={event => event.preventDefault()} // the keyboard stays in the text
        />
      </ToolPopover>
    </span>
  );
}
