import { Checkbox } from 'antd';
import { useState } from 'react';
import { LocalStoreManager } from '../../services/stores/localStoreManager';
import { useText } from '../../texts';

/** Lets the user choose whether the next start signs in by itself. The choice is stored at once. */
export function AutoLoginTick() {
  const text = useText();
  const [isOn, setOn] = useState(LocalStoreManager.getAutoLoginState);
  return (
    <Checkbox
      checked={isOn}
      onChange={({ target }) => {
        setOn(target.checked);
        LocalStoreManager.saveAutoLoginState(target.checked);
      }}
    >
      {text('autoLogin')}
    </Checkbox>
  );
}
