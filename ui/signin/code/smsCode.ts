import { lookUp } from '../../../shared/records';
import { alertManager } from '../../services/alertManager';
import { retrieveSmsCode } from '../../services/session';
import { formatPhoneNumber } from '../../services/utils/text';
import { type MessageKey, useText } from '../../texts';

const PHONE = /^1(3\d|4[014-9]|5[0-35-9]|6[2567]|7[0-8]|8\d|9[0-35-9])\d{8}$/;
export const isPhone = (number: string) => PHONE.test(number);

const refusals: Readonly<Record<string, MessageKey>> = {
  forbidden: 'phoneNumberForbidden',
  noAccount: 'phoneNumberWithoutAccount',
};

/**
 * Sends a code to a phone and answers whether that worked. If the number is at fault, `mark` is called with what is
 * wrong.
 */
export function useSMSCodeRequest(mark = (message: string) => alertManager.alert(message, 'error')) {
  const text = useText();
  return async (phone: string) => {
    if (!isPhone(phone)) {
      mark(text('invalidPhoneNumber'));
      return false;
    }
    const { errorCode } = await retrieveSmsCode(phone);
    const refusal = lookUp(refusals, errorCode);
    if (refusal) mark(text(refusal));
    else if (errorCode) alertManager.alert(text('retrieveCodeFailed'), 'error');
    return !errorCode;
  };
}

/** Some passports give the number as a number. */
export const maskedPhone = (phone: string | number = '') => `+86${formatPhoneNumber(String(phone))}`;
