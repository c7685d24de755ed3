export const signin = {
  // The login view
  welcomeToTessaly: { zh: '欢迎使用Tessaly', en: 'Welcome to Tessaly' },
  login: { zh: '登 录', en: 'Login' },
  passwordLogin: { zh: '密码登录', en: 'Password Login' },
  verificationCodeLogin: { zh: '验证码登录', en: 'Verification Code Login' },
  scanQrCodeLogin: { zh: '扫码登录', en: 'Scan QR Code' },
  accountLogin: { zh: '账号登录', en: 'Account Login' },
  switchAccountPasswordLogin: { zh: ' 切换至账号密码登录', en: 'To Account Password Login' },
  enterNameOrEmail: { zh: '请输入用户名或邮箱', en: 'Please enter your Name or Email' },
  enterPassword: { zh: '请输入密码', en: 'Please enter your Password' },
  enterPhoneNumber: { zh: '请输入手机号', en: 'Please enter your phone number' },
  rememberPassword: { zh: '记住密码', en: 'Remember' },
  autoLogin: { zh: '30天内自动登录', en: 'Automatic login within 30 days' },
  loggingIn: { zh: '登录中..', en: 'Logging in..' },

  // Consent
  readAndAgree: { zh: '我已阅读并同意', en: 'I have read and agree to the' },
  and: { zh: '和', en: 'and' },
  serviceAgreement: { zh: '服务协议', en: 'Service Agreement' },
  privacyPolicy: { zh: '隐私政策', en: 'Privacy Policy' },
  pleaseAgreeFirst: {
    zh: '为了更好的保障您的合法权益，请先同意',
    en: 'In order to better protect your legitimate rights and interests, please agree first',
  },

  // QR code
  scanQrCodeToLogin: { zh: '请使用Tessaly移动端扫描二维码', en: 'Use Tessaly mobile app to scan QR code and login' },
  refreshQrCode: { zh: '刷新二维码', en: 'Refresh QR code' },
  codeScanned: { zh: '扫码成功', en: 'Code scanned' },
  confirmLoginOnPhone: { zh: '请在Tessaly移动端确认登录', en: 'Please confirm login on Tessaly' },
  qrCodeLoginFailed: { zh: '二维码登录失败', en: 'QR code login failed' },

  // SMS code. The line above the boxes is made of the first words, the phone number and the tip.
  enterVerificationCode: { zh: '输入手机验证码', en: 'Enter Phone Number Verification Code' },
  enterCodeSentTo: { zh: '请输入发送至', en: 'Enter the code sent to' },
  codeValidity: {
    zh: ' 的6位验证码，有效期 3 分钟。',
    en: '(6 digits, valid for 3 minutes)',
  },
  retrieveCode: { zh: '获取验证码', en: 'Retrieve Code' },
  retrieveCodeAgain: { zh: '重新获取验证码', en: 'Retrieve verification code again' },
  untilNextCode: { zh: '后重新获取验证码', en: 'until another code can be sent' },
  retrieveCodeFailed: { zh: '验证码发送失败', en: 'The code could not be sent, try again later' },

  // Forgotten password
  forgotPassword: { zh: '忘记了? ', en: 'Forgot? ' },
  retrievePassword: { zh: '找回密码', en: 'Retrieve password' },
  verifyBeforePasswordChange: {
    zh: '为保障账号安全，修改密码前请先通过手机验证码验证身份',
    en: 'For account security, please verify your identity with your phone number and verification code before changing your password',
  },
  authentication: { zh: '验证', en: 'Verify' },
  setPassword: { zh: '设置密码', en: 'Set Password' },
  passwordRules: {
    zh: '新密码长度为8-16位，至少包含数字、小写字母、大写字母和特殊字符中的三种',
    en: 'The new password has a length of 8-16 characters and includes at least three types: numbers, lowercase letters, uppercase letters, and special characters',
  },

  // What goes wrong while signing in
  enterAccountAndPassword: { zh: '请输入账号和密码', en: 'Please enter your Account and Password' },
  invalidPhoneNumber: { zh: '请输入有效的手机号', en: 'Please enter valid phone number' },
  wrongAccountOrPassword: { zh: '账号或密码错误', en: 'Incorrect account or password' },
  wrongAccount: {
    zh: '账号或密码错误，还剩余{limit}次机会',
    en: 'Incorrect account or password, re-enter and have {limit} chances left',
  },
  accountLocked: { zh: '账号已被锁定，请稍后再试', en: 'The account has been locked, please try again later' },
  accountLockedMinutes: {
    zh: '账号已被锁定，请{time}分钟后再试',
    en: 'This account has been locked, try again after {time} minutes',
  },
  accountLockedSeconds: {
    zh: '账号已被锁定，请{time}秒后再试',
    en: 'This account has been locked, try again after {time} seconds',
  },
  wrongCodeChancesLeft: {
    zh: '验证码错误，还剩余{limit}次机会',
    en: 'Verification code error, re-enter and have {limit} chances left',
  },
  wrongCode: { zh: '验证码错误，请确认', en: 'Code error, please re-enter' },
  phoneNumberForbidden: {
    zh: '您的手机号不支持短信登录或未注册，请确认',
    en: 'The phone number does not support SMS login or is not registered. Please confirm',
  },
  phoneNumberWithoutAccount: {
    zh: '您的手机号不支持短信登录或未注册，请确认',
    en: 'The phone number does not support SMS login or is not registered. Please confirm',
  },
  loginPasswordExpired: { zh: '登录密码已过期', en: 'Login password expired' },
  loginParametersInvalid: { zh: '登录参数异常', en: 'Login parameter exception' },
  invalidEnterprise: { zh: '当前用户企业信息有误，请确认', en: 'Invalid enterprise info of this account' },
  loginFailed: { zh: '登录失败，请稍后再试', en: 'Login failed, please try again later' },
  requestError: { zh: '请求异常:{message}', en: 'Request failed: {message}' },

  // Organisation binding
  bindOrganization: { zh: '绑定组织', en: 'Bind organization' },
  currentOrganization: { zh: '当前组织：', en: 'Current organization: ' },
  boundOrganization: { zh: '当前绑定的组织：', en: 'The currently bound organization: ' },
  organizationToBind: { zh: '要绑定的组织是：', en: 'Organization to bind: ' },
  enterCodeToBind: {
    zh: '输入组织代码，获取要绑定的企业信息',
    en: 'Enter the organization code to obtain the enterprise information you want to bind',
  },
  enterOrganizationCode: { zh: '请输入组织代码', en: 'Please enter the organization code' },
  bind: { zh: '绑定', en: 'Bind' },
  unbind: { zh: '解绑', en: 'Unbind' },
  unbindOrganizationConfirm: {
    zh: '解绑【{org}】组织后，下次使用时需重新绑定',
    en: 'After unbinding [{org}], you have to bind it again for the next use',
  },
  enterpriseNotFound: { zh: '未查询到该企业信息', en: 'The enterprise information is not found' },
  bindFailed: { zh: '绑定失败，请稍后重试', en: 'Bind failed, please try again later' },

  // Enterprise choice
  chooseEnterprise: { zh: '可进入以下企业', en: 'You can enter the following companies' },
  chooseEnterpriseHint: {
    zh: '已关联以下企业或组织的账号，可进入其中任意一个',
    en: 'You have already linked accounts with the following companies or organizations, and can enter any of them',
  },

  // Device registration
  deviceRegistration: { zh: '设备注册', en: 'Device registration' },
  register: { zh: '注 册', en: 'Register' },
  deviceName: { zh: '设备名称', en: 'device name' },
  mobile: { zh: '手机', en: 'mobile phone' },
  mobileCode: { zh: '手机验证码', en: 'SMS code' },
  email: { zh: '邮箱', en: 'email' },
  emailCode: { zh: '邮箱验证码', en: 'email code' },
  remarks: { zh: '备注信息', en: 'remarks' },
  pleaseEnter: { zh: '请输入{message}', en: 'Please enter {message}' },

  // Device list
  deviceLimit: {
    zh: '【{enterprise}】仅支持注册{number}台设备，已注册{registeredNumber}台，解绑后可重新注册',
    en: '【{enterprise}】 only supports {number} registered devices, and you have {registeredNumber}. Unbind one to register this one',
  },
  unbindDeviceConfirm: { zh: '确定要解绑该设备？', en: 'Are you sure you want to unbind this device?' },

  // The device is refused. A question is added after a comma.
  deviceCheckFailed: {
    zh: '你的设备在【{enterprise}】中设备检查请求异常，无法使用此设备登录',
    en: 'The check of your device failed in {enterprise}, it cannot be used to log in',
  },
  deviceDisabled: {
    zh: '你的设备在【{enterprise}】中已被禁用，无法使用此设备登录',
    en: 'Your device has been disabled in {enterprise} and cannot be used to log in',
  },
  deviceInReview: {
    zh: '你的设备在【{enterprise}】中正在审核中，请耐心等待',
    en: 'Your device is currently under review in {enterprise}, please be patient and wait',
  },
  deviceBlacklisted: {
    zh: '你的设备在【{enterprise}】中已被列入黑名单，无法使用此设备登录',
    en: 'Your device has been blacklisted in {enterprise} and cannot be used to log in',
  },
  deviceRejected: {
    zh: '你的设备在【{enterprise}】中审批被拒绝',
    en: 'Your device has been rejected for approval in {enterprise}',
  },
  loginToAnotherEnterprise: { zh: '是否选择其它企业登录', en: ' do you want to log in to another enterprise?' },
} as const;
