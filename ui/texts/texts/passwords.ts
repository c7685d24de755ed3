export const passwords = {
  enterOldPassword: { zh: '请输入原密码', en: 'Please enter old password' },
  enterNewPassword: { zh: '请输入新密码', en: 'Enter new password' },
  confirmNewPassword: { zh: '请再次输入新密码', en: 'Confirm the password' },
  passwordChanged: {
    zh: '密码修改成功，请使用新密码重新登录Tessaly',
    en: 'Password changed successfully, please use the new password to log in to Tessaly again',
  },
  okayLoginAgain: { zh: '好的，重新登录', en: 'Okay, log in again' },
  passwordsDiffer: {
    zh: '您两次输入的密码不一致，请重新输入',
    en: 'The two passwords do not match, please re-enter your password',
  },
  changePassword: { zh: '修改密码', en: 'Change password' },
  changePasswordHint: {
    zh: '为保障账号安全，请先输入原密码，再设置新密码。新密码长度为8-16位，至少包含数字、小写字母、大写字母和特殊字符中的三种。',
    en: 'To keep your account safe, enter your old password first, then the new one. It needs 8 to 16 characters and at least three of these kinds: digits, lowercase letters, uppercase letters, special characters.',
  },
  passwordInvalid: {
    zh: '密码长度须为8-16位，且至少包含数字、小写字母、大写字母和特殊字符中的三种',
    en: 'The password must adhere to a length requirement ranging from 8 to 16 characters, and it is mandatory that it incorporates a minimum of three out of the four character types consisting of numeric digits, lowercase alphabets, uppercase alphabets, and special characters.',
  },
  setPasswordSucceeded: { zh: '密码设置成功', en: 'Password set up successfully' },
  setPasswordFailed: { zh: '密码设置失败', en: 'Password setup failed' },

  // By the passport server's codes
  setPasswordFailed21001: { zh: '缺少必传参数，请确认', en: 'Missing required parameter, please confirm' },
  setPasswordFailed21002: { zh: '账号不存在，请确认', en: 'Account does not exist, please confirm' },
  setPasswordFailed21003: { zh: '账号被禁用，请确认', en: 'Account disabled, please confirm' },
  setPasswordFailed21004: { zh: '账号不允许修改密码', en: 'Account does not allow password modification' },
  setPasswordFailed21005: { zh: '密码格式错误，请确认', en: 'Password format error, please confirm' },
  setPasswordFailed21006: { zh: '原密码错误，请确认', en: 'The original password is incorrect, please confirm' },
  setPasswordFailed21007: { zh: '验证码错误，请确认', en: 'Verification code error, please confirm' },
  setPasswordFailed21008: { zh: '请求频繁，请稍后重试', en: 'Frequent requests, please try again later' },
  setPasswordFailed21009: { zh: '密码设置失败，请稍后重试', en: 'Password setup failed, please try again later' },
  setPasswordFailed21010: {
    zh: '新密码与历史密码重复，请重新设置',
    en: 'The new password is duplicated with the historical password, please reset it',
  },
  setPasswordFailed21011: {
    zh: '新密码为常见弱密码，复杂度较低，请重新设置',
    en: 'The new password is duplicated with the common weak password table, and the password complexity is low. Please reset it',
  },
  setPasswordFailed21012: {
    zh: '新密码字符复杂度不符合要求，请重新设置',
    en: 'The complexity of the new password characters does not meet the requirements, please reset it',
  },
} as const;
