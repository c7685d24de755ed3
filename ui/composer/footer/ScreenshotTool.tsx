import { Button, Checkbox, Popover } from 'antd';
import { useEffect, useEffectEvent, useState } from 'react';
import { desktop } from '../../../desktop/page';
import { DropdownCollapseIcon, DropdownExpandIcon, ScreenshotIcon } from '../../icons';
import { AouthorizationManager } from '../../services/session';
import { ShortcutKeyManager } from '../../services/shortcutKeys';
import { useText } from '../../texts';

const { getMyLocalConfig, setMyLocalConfig } = AouthorizationManager;

/** Takes a screenshot, which ends in the text, by this button or by the user's key. */
export function ScreenshotTool({ channel, onTaken }: { channel: string; onTaken(source: string): void }) {
  const text = useText();
  const [isOpen, setOpen] = useState(false);
  const [isHidden, setHidden] = useState(getMyLocalConfig()?.autoHiddenWhenCapture === true);
  const take = useEffectEvent(onTaken);
  useEffect(() => desktop.on('image-pasting', ({ path }) => take(`file:///${path}`)), []);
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
      {text('captureHideWinTip')}
    </Checkbox>
  );
  const Arrow = isOpen ? DropdownCollapseIcon : DropdownExpandIcon;
  return (
    <span className="composer-screenshot">
      <Button
        type="text"
        title={title}
        aria-label={title}
        icon={<ScreenshotIcon width={20} height={20} color="--Ic04" />}
        onClick={() => desktop.tell('capture-screen', { cid: channel })}
      />
      <Popover open={isOpen} onOpenChange={setOpen} trigger="click" content={choice}>
        <Button
          type="text"
          aria-label={text('captureHideWinTip')}
          icon={<Arrow width={12} height={12} color="--Ic04" />}
        />
      </Popover>
    </span>
  );
}
