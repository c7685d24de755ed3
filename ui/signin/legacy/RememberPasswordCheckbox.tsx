/*
 * A checkbox whose label is taken from the message table of `lang` and not from the locale
 * context; the parent holds the checked state.
 */
import { Checkbox } from 'antd';
import type { AppLocale } from '../../../shared/records';
import { localeMessageTables } from '../../texts';

interface RememberPasswordCheckboxProps {
  checked: boolean;
  onChange: (checked: boolean) => void;
  lang: AppLocale;
}

export const RememberPasswordCheckbox = ({ checked, onChange, lang }: RememberPasswordCheckboxProps) => (
  <Checkbox checked={checked} onChange={({ target }) => onChange(target.checked)}>
    {localeMessageTables[lang].rememberPassword}
  </Checkbox>
);
