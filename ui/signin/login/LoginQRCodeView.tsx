/*
 * Signs in by a QR code that the user scans with a phone. A hook fetches a code, asks for its
 * state every 1.5 seconds until it is authorized or expired, and redeems an authorized one through
 * the sign-in. The view draws what the hook stored last: a spinner, the code, a mark once it is
 * scanned, or a button that fetches another. That button starts a new round, and the round before
 * is ended first.
 */
import { Button, QRCode, Spin } from 'antd';
import { useEffect, useEffectEvent, useState } from 'react';
import { WebRefreshIcon } from '../../icons';
import { logger } from '../../services/logger';
import { checkQrCodeState, type QrLoginState, retrieveQrCode } from '../../services/session';
import { useText } from '../../texts';
import { themeColors } from '../../theme';
import { StateMark } from '../../widgets/StateMark';
import { AutoLoginTick } from '../controls/AutoLoginTick';
import { PageHead } from '../controls/PageHead';
import { useOwnText } from '../texts';
import type { SignIn } from '../useSignIn';
import { CornerButton } from './CornerButton';
import './LoginQRCodeView.css';

const POLL_MS = 1500;

interface Shown {
  /**
   * The last three are set in this hook: no code yet, no code to be had, and a code that was
   * authorized without completing the sign-in.
   */
  state: QrLoginState['state'] | 'loading' | 'ERROR' | 'TOKEN_ERROR';
  link?: string;
}

/** The QR code to show, and how far the phone has got with it. */
function useQrLogin(signIn: SignIn) {
  const [shown, setShown] = useState<Shown>({ state: 'loading' });
  const [round, setRound] = useState(0);

  // The sign-in is a new object on every render. As an effect event this sees the latest one,
  // whereas a dependency on it would make the effect fetch a new code each time.
  const redeem = useEffectEvent(async ({ code, otp = '' }: QrLoginState) => {
    // The link is kept, so the used code stays drawn behind the refresh button.
    if (!(await signIn.logIn(code, otp, 'qrcode'))) setShown(({ link }) => ({ link, state: 'TOKEN_ERROR' }));
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: another round is another code
  useEffect(() => {
    let timer: ReturnType<typeof setInterval> | undefined;
    // Belongs to one round, as the timer does, so a late answer of an old round can't change what
    // the new one shows.
    let isOver = false;
    const end = () => {
      isOver = true; // also ignores answers that are still on their way, since a code can only be used once
      clearInterval(timer);
    };
    const follow = async () => {
      const qr = await retrieveQrCode().catch(error => logger.warn('获取二维码失败02:', error));
      // The round may have ended while the code was being fetched. An interval started now would
      // never be cleared, as the cleanup has already run.
      if (isOver) return;
      if (!qr?.state || !qr.link) {
        logger.warn('获取二维码失败01');
        setShown({ state: 'ERROR' });
        return;
      }
      setShown(qr);
      timer = setInterval(async () => {
        const now = await checkQrCodeState(qr.code);
        // A slow answer can overlap with the next request, so one may arrive after the round has
        // ended. An empty answer changes nothing, and the next tick asks again.
        if (isOver || !now) return;
        setShown({ link: qr.link, state: now.state });
        // The round ends before the code is redeemed, so a second AUTHORIZED answer can't redeem
        // it again.
        if (now.state === 'AUTHORIZED' || now.state === 'EXPIRED') end();
        if (now.state === 'AUTHORIZED') void redeem(now);
      }, POLL_MS);
    };
    setShown({ state: 'loading' });
    void follow();
    // React calls this before the next round and when the view is removed, which stops the
    // polling.
    return end;
  }, [round]);

  return { ...shown, refresh: () => setRound(round + 1) };
}

const { light } = themeColors; // phones read dark codes on a light ground

export function LoginQRCodeView({ signIn, onAccountLogin }: { signIn: SignIn; onAccountLogin: () => void }) {
  const text = useText();
  const ownText = useOwnText();
  // While there is no link, the word ERROR is encoded in its place, behind the mask of the loading
  // or error state.
  const { state, link = 'ERROR', refresh } = useQrLogin(signIn);
  const isWithPhone = state === 'SCANNED' || state === 'AUTHORIZED';
  const isLost = state === 'EXPIRED' || state === 'ERROR' || state === 'TOKEN_ERROR';
  return (
    <div className="login-qr">
      <div className={isWithPhone ? 'login-qr-unseen' : ''}>
        <CornerButton kind="accountLogin" onClick={onAccountLogin} />
        <PageHead title={text('scanQrCodeLogin')}>{text('scanQrCodeToLogin')}</PageHead>
      </div>
      <div className="login-qr-code">
        <QRCode
          type="svg"
          size={200}
          bordered={false}
          value={link}
          color={light['--text-strong']}
          bgColor={light['--ground']}
        />
        {state === 'loading' && (
          <div className="login-qr-mask">
            <Spin size="large" />
            {ownText('loadingCode')}
          </div>
        )}
        {state === 'SCANNED' && (
          <div className="login-qr-mask">
            <StateMark kind="success" />
          </div>
        )}
        {isLost && (
          <div className="login-qr-mask login-qr-lost">
            <Button type="text" onClick={refresh}>
              <WebRefreshIcon width={20} height={20} color="--text-on-fill" />
              {text('refreshQrCode')}
            </Button>
          </div>
        )}
      </div>
      <div className="login-qr-foot">
        {isWithPhone ? (
          <PageHead title={text(state === 'SCANNED' ? 'codeScanned' : 'loggingIn')}>
            {state === 'SCANNED' && text('confirmLoginOnPhone')}
          </PageHead>
        ) : (
          <AutoLoginTick />
        )}
      </div>
    </div>
  );
}
