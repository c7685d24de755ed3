export const signin = {
  // The login view
  welcome_to_tessaly: { zh: '欢迎使用Tessaly', en: 'Welcome to Tessaly' },
  login: { zh: '登 录', en: 'Login' },
  pwdLogin: { zh: '密码登录', en: 'Password Login' },
  verification_code_login: { zh: '验证码登录', en: 'Verification Code Login' },
  scanQrCodeLogin: { zh: '扫码登录', en: 'Scan QR Code' },
  account_login: { zh: '账号登录', en: 'Account Login' },
  switch_account_password_login: { zh: ' 切换至账号密码登录', en: 'To Account Password Login' },
  inputUserName: { zh: '请输入用户名或邮箱', en: 'Please enter your Name or Email' },
  inputUserPwd: { zh: '请输入密码', en: 'Please enter your Password' },
  inputPhone: { zh: '请输入手机号', en: 'Please enter your phone number' },
  rememberPwd: { zh: '记住密码', en: 'Remember' },
  auto_login: { zh: '30天内自动登录', en: 'Automatic login within 30 days' },
  logging: { zh: '登录中..', en: 'Logging in..' },

  // Consent
  readAndAgree: { zh: '我已阅读并同意', en: 'I have read and agree to the' },
  and: { zh: '和', en: 'and' },
  ServiceAgreement: { zh: '服务协议', en: 'Service Agreement' },
  privacyPolicy: { zh: '隐私政策', en: 'Privacy Policy' },
  service_privacy_agree_alert_message: {
    zh: '为了更好的保障您的合法权益，请先同意',
    en: 'In order to better protect your legitimate rights and interests, please agree first',
  },

  // QR code
  scanQrCodeToLogin: { zh: '请使用Tessaly移动端扫描二维码', en: 'Use Tessaly mobile app to scan QR code and login' },
  refresh_qr_code: { zh: '刷新二维码', en: 'Refresh QR code' },
  scan_code_successfully: { zh: '扫码成功', en: 'Code scanned' },
  scan_code_successfully_tip_message: { zh: '请在Tessaly移动端确认登录', en: 'Please confirm login on Tessaly' },
  qr_login_fail: { zh: '二维码登录失败', en: 'QR code login failed' },

  // SMS code. The line above the boxes is made of the first words, the phone number and the tip.
  enter_phone_number_verification_code: { zh: '输入手机验证码', en: 'Enter Phone Number Verification Code' },
  please_enter_and_send_to: { zh: '请输入发送至', en: 'Enter the code sent to' },
  verification_code_valid_tip: {
    zh: ' 的6位验证码，有效期 3 分钟。',
    en: '(6 digits, valid for 3 minutes)',
  },
  retrieveCode: { zh: '获取验证码', en: 'Retrieve Code' },
  retrieve_verification_code_again: { zh: '重新获取验证码', en: 'Retrieve verification code again' },
  retrieve_verification_code_again_later: { zh: '后重新获取验证码', en: 'until another code can be sent' },
  verifyCodeRetrieveError: { zh: '验证码发送失败', en: 'The code could not be sent, try again later' },

  // Forgotten password
  passwor_forgot: { zh: '忘记了? ', en: 'Forgot? ' },
  retrieve_password: { zh: '找回密码', en: 'Retrieve password' },
  passwor_forgot_tip_message: {
    zh: '为保障账号安全，修改密码前请先通过手机验证码验证身份',
    en: 'For account security, please verify your identity with your phone number and verification code before changing your password',
  },
  authentication: { zh: '验证', en: 'Verify' },
  set_password: { zh: '设置密码', en: 'Set Password' },
  set_password_tip_message: {
    zh: '新密码长度为8-16位，至少包含数字、小写字母、大写字母和特殊字符中的三种',
    en: 'The new password has a length of 8-16 characters and includes at least three types: numbers, lowercase letters, uppercase letters, and special characters',
  },

  // What goes wrong while signing in
  inputUserAccountOrPwd: { zh: '请输入账号和密码', en: 'Please enter your Account and Password' },
  invalidPhoneError: { zh: '请输入有效的手机号', en: 'Please enter valid phone number' },
  wrongAccountOrPass: { zh: '账号或密码错误', en: 'Incorrect account or password' },
  wrongAccount: {
    zh: '账号或密码错误，还剩余{limit}次机会',
    en: 'Incorrect account or password, re-enter and have {limit} chances left',
  },
  wrongAccountLocked: { zh: '账号已被锁定，请稍后再试', en: 'The account has been locked, please try again later' },
  wrongAccountExceedByMin: {
    zh: '账号已被锁定，请{time}分钟后再试',
    en: 'This account has been locked, try again after {time} minutes',
  },
  wrongAccountExceedBySec: {
    zh: '账号已被锁定，请{time}秒后再试',
    en: 'This account has been locked, try again after {time} seconds',
  },
  quickLoginCodeError: {
    zh: '验证码错误，还剩余{limit}次机会',
    en: 'Verification code error, re-enter and have {limit} chances left',
  },
  quickLoginError: { zh: '验证码错误，请确认', en: 'Code error, please re-enter' },
  quickLoginForbiddenError: {
    zh: '您的手机号不支持短信登录或未注册，请确认',
    en: 'The phone number does not support SMS login or is not registered. Please confirm',
  },
  quickLoginNoAccountError: {
    zh: '您的手机号不支持短信登录或未注册，请确认',
    en: 'The phone number does not support SMS login or is not registered. Please confirm',
  },
  login_password_expired: { zh: '登录密码已过期', en: 'Login password expired' },
  login_parameter_exception: { zh: '登录参数异常', en: 'Login parameter exception' },
  invalidEnterpriseInfo: { zh: '当前用户企业信息有误，请确认', en: 'Invalid enterprise info of this account' },
  defaultLoginError: { zh: '登录失败，请稍后再试', en: 'Login failed, please try again later' },
  requestError: { zh: '请求异常:{message}', en: 'Request failed: {message}' },

  // Organisation binding
  bind_org: { zh: '绑定组织', en: 'Bind organization' },
  current_org: { zh: '当前组织：', en: 'Current organization: ' },
  current_org_is: { zh: '当前绑定的组织：', en: 'The currently bound organization: ' },
  binded_org_is: { zh: '要绑定的组织是：', en: 'Organization to bind: ' },
  enter_code_get_org: {
    zh: '输入组织代码，获取要绑定的企业信息',
    en: 'Enter the organization code to obtain the enterprise information you want to bind',
  },
  please_input_org_code: { zh: '请输入组织代码', en: 'Please enter the organization code' },
  bind: { zh: '绑定', en: 'Bind' },
  unbind: { zh: '解绑', en: 'Unbind' },
  sure_to_unbind: {
    zh: '解绑【{org}】组织后，下次使用时需重新绑定',
    en: 'After unbinding [{org}], you have to bind it again for the next use',
  },
  enterprise_not_found: { zh: '未查询到该企业信息', en: 'The enterprise information is not found' },
  bind_failed: { zh: '绑定失败，请稍后重试', en: 'Bind failed, please try again later' },

  // Enterprise choice
  enterprise_page_selected_title: { zh: '可进入以下企业', en: 'You can enter the following companies' },
  enterprise_page_selected_sub_title: {
    zh: '已关联以下企业或组织的账号，可进入其中任意一个',
    en: 'You have already linked accounts with the following companies or organizations, and can enter any of them',
  },

  // Device registration
  deviceRegister: { zh: '设备注册', en: 'Device registration' },
  registration: { zh: '注 册', en: 'Register' },
  deviceName: { zh: '设备名称', en: 'device name' },
  mobile: { zh: '手机', en: 'mobile phone' },
  mobileCode: { zh: '手机验证码', en: 'SMS code' },
  email: { zh: '邮箱', en: 'email' },
  emailCode: { zh: '邮箱验证码', en: 'email code' },
  remarks: { zh: '备注信息', en: 'remarks' },
  placeholder: { zh: '请输入{message}', en: 'Please enter {message}' },

  // Device list
  deviceListNotes: {
    zh: '【{enterprise}】仅支持注册{number}台设备，已注册{registedNumber}台，解绑后可重新注册',
    en: '【{enterprise}】 only supports {number} registered devices, and you have {registedNumber}. Unbind one to register this one',
  },
  unbinding: { zh: '解绑', en: 'Unbind' },
  unDeviceAlertTitle: { zh: '确定要解绑该设备？', en: 'Are you sure you want to unbind this device?' },

  // The device is refused. A question is added after a comma.
  deviceErrorMessage: {
    zh: '你的设备在【{enterprise}】中设备检查请求异常，无法使用此设备登录',
    en: 'The check of your device failed in {enterprise}, it cannot be used to log in',
  },
  deviceDisableMessage: {
    zh: '你的设备在【{enterprise}】中已被禁用，无法使用此设备登录',
    en: 'Your device has been disabled in {enterprise} and cannot be used to log in',
  },
  deviceInReviewMessage: {
    zh: '你的设备在【{enterprise}】中正在审核中，请耐心等待',
    en: 'Your device is currently under review in {enterprise}, please be patient and wait',
  },
  deviceBlackMessage: {
    zh: '你的设备在【{enterprise}】中已被列入黑名单，无法使用此设备登录',
    en: 'Your device has been blacklisted in {enterprise} and cannot be used to log in',
  },
  deviceRejected: {
    zh: '你的设备在【{enterprise}】中审批被拒绝',
    en: 'Your device has been rejected for approval in {enterprise}',
  },
  loginAnotherEnterprise: { zh: '是否选择其它企业登录', en: ' do you want to log in to another enterprise?' },
} as const;
