/*
 * Builds the hook for the sign-in pages' own texts from a table in Chinese and English; {seconds}
 * marks the place of a value.
 */
import { ownTexts } from '../texts';

export const { useOwnText } = ownTexts({
  loadingCode: { zh: '加载中...', en: 'Loading...' },
  otherEnterprise: { zh: '选择其它企业', en: 'Choose another enterprise' },
  agreeFirst: {
    zh: '请先阅读并同意服务协议和隐私政策',
    en: 'Please read and agree to the service agreement and privacy policy',
  },
  showPassword: { zh: '显示密码', en: 'Show password' },
  tryingAgain: { zh: '正在自动重试', en: 'Trying again' },
  otherSignIn: { zh: '其他方式登录', en: 'Sign in by hand' },
  retryIn: { zh: '{seconds}s后重试', en: 'Retry in {seconds}s' },
});
