/*
 * A controlled checkbox for remembering the password: the parent holds the state and is told the
 * new boolean, and the label comes from the table of the locale passed in.
 */
import { Checkbox } from 'antd';
import type { AppLocale } from '../../../shared/records';
import { localeMessageTables } from '../../texts';

interface RememberPwdCheckboxProps {
  checked: boolean;
  onChange: (checked: boolean) => void;
  lang: AppLocale;
}

export const RememberPwdCheckbox = ({ checked, onChange, lang }: RememberPwdCheckboxProps) => (
  <Checkbox checked={checked} onChange={({ target }) => onChange(target.checked)}>
    {localeMessageTables[lang].rememberPassword}
  </Checkbox>
);
