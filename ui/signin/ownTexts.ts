/*
 * Holds texts used by the sign-in pages themselves and hands out a hook that looks them up in the
 * current locale.
 */
import { format, useLocale } from '../texts';

/** What these pages say beside the message tables, whose keys are fixed. */
const texts = {
  loadingCode: { 'zh-CN': '加载中...', 'en-US': 'Loading...' },
  otherEnterprise: { 'zh-CN': '选择其它租户', 'en-US': 'Choose another enterprise' },
  agreeFirst: {
    'zh-CN': '请先阅读并同意服务协议和隐私政策',
    'en-US': 'Please read and agree to the service agreement and privacy policy',
  },
  showPassword: { 'zh-CN': '显示密码', 'en-US': 'Show password' },
  retryIn: { 'zh-CN': '{seconds}s后重试', 'en-US': 'Retry in {seconds}s' },
};

/**
 * The values are for texts with a placeholder, which here is retryIn with its seconds.
 */
export function useOwnText() {
  const locale = useLocale();
  return (key: keyof typeof texts, values?: { seconds: number }) => format(texts[key][locale], values);
}
