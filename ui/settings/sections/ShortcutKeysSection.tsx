import { Button, Select } from 'antd';
import { useEffect, useState } from 'react';
import { DropdownExpandIcon } from '../../icons';
import { isFree, ShortcutKeyManager as manager } from '../../services/shortcutKeys';
import { Toast } from '../../services/toast';
import { isMac } from '../../services/utils/keyboard';
import type { ShortcutKeySetting } from '../../services/windowManager';
import { useText } from '../../texts';
import { MarkedField } from '../../widgets/MarkedField';
import { Popup } from '../../widgets/Popup';
import { useOwnText } from '../texts';
import { Row } from './Row';
import { ShortcutKeyInput } from './ShortcutKeyInput';

/** On macOS this closes the window. */
const RESERVED = 'Meta+w';

/** `register` registers a system-wide shortcut, and answers false if another program has taken the keys. */
const rows = [
  { key: 'globalSearchKey', title: 'search', set: manager.setGlobalSearchShortcutKey, register: undefined },
  {
    key: 'showOrHideWindowKey',
    title: 'showHideTessaly',
    set: manager.setShowOrHideWindowShortcutKey,
    register: manager.registerShowOrHideWindowShortcutKey,
  },
  {
    key: 'screenshotKey',
    title: 'screenshot',
    set: manager.setScreenshotShortcutKey,
    register: manager.registerScreenshotShortcutKey,
  },
] as const;
type Key = (typeof rows)[number]['key'];

export function ShortcutKeysSection() {
  const text = useText();
  const ownText = useOwnText();
  const [keys, setKeys] = useState(manager.getEnterpriseShortcutKeys);
  /** The shortcuts that don't work, because another program has taken the keys. */
  const [lost, setLost] = useState<Partial<Record<Key, boolean>>>({});
  const refresh = () => setKeys(manager.getEnterpriseShortcutKeys());

  const check = async () => {
    const answers = rows.map(async ({ key, register }) => [key, (await register?.()) === false]);
    const found = Object.fromEntries(await Promise.all(answers));
    setLost(newer => ({ ...found, ...newer })); // a shortcut that was changed meanwhile has a newer result
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: how they stand when the page opens
  useEffect(() => void check(), []);

  async function change({ key, set }: (typeof rows)[number], setting: ShortcutKeySetting) {
    const isTaken = Object.entries(keys).some(([other, { value }]) => other !== key && value === setting.value);
    if (setting.value === RESERVED) return Toast.show(ownText('reservedKeys'));
    if (!isFree(setting.value)) return Toast.show(ownText('neededKeys'));
    if (setting.value && isTaken) return Toast.show(text('shortcutTaken'));
    const isOurs = set(setting);
    refresh();
    const isLost = (await isOurs) === false;
    setLost(others => ({ ...others, [key]: isLost }));
  }

  return (
    <>
      <h2>
        {text('shortcutKeys')}
        {!manager.getIsShortcutKeyResetDefault() && (
          <Button
            type="link"
            onClick={() => {
              manager.resetShortcutKeysDefault();
              refresh();
              setLost({});
              void check();
            }}
          >
            {text('restoreDefaultSettings')}
          </Button>
        )}
      </h2>
      <Row title={text('sendMessage')}>
        <Popup>
          <Select
            aria-label={text('sendMessage')}
            aria-description={keys.sendMsgKey.value}
            value={keys.sendMsgKey.value}
            suffixIcon={<DropdownExpandIcon width={12} height={12} color="--Ic07" />}
            options={[
              { value: 'Enter', label: 'Enter' },
              { value: 'Ctrl+Enter', label: isMac ? 'Command + Enter' : 'Ctrl + Enter' },
            ]}
            onChange={value => {
              manager.setSendMsgShortcutKey({ value, modifierKeys: [], primaryKey: '' });
              refresh();
            }}
          />
        </Popup>
      </Row>
      {rows.map(row => (
        <Row key={row.key} title={text(row.title)}>
          <div className="settings-keys">
            <MarkedField fault={lost[row.key] ? text('shortcutTaken') : undefined}>
              {marks => (
                <ShortcutKeyInput
                  {...marks}
                  label={text(row.title)}
                  value={keys[row.key].value}
                  onChange={setting => void change(row, setting)}
                />
              )}
            </MarkedField>
          </div>
        </Row>
      ))}
    </>
  );
}
