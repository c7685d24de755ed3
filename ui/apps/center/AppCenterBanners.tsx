import { useEffect, useState } from 'react';
import { desktop } from '../../../desktop/page';
import type { AppCenterAd } from '../../../shared/records';
import { BackIcon } from '../../icons';
import { eventBus } from '../../services/eventBus';
import { checkUrl } from '../../services/utils/text';
import { WindowManager } from '../../services/windowManager';
import { usePicture } from '../../widgets/usePicture';
import { useOwnText } from '../texts';
import { BuiltInBanner } from './BuiltInBanner';
import './AppCenterBanners.css';

const SHOWN_MS = 3000;

const builtIn: AppCenterAd = {
  ads_name: 'PC端顶部Banner',
  ads_type: 'ads_web',
  uri: desktop.facts.settings.bannerUrl ?? '',
  legend: '',
};

function Banner({ ad: { ads_name, uri, legend } }: { ad: AppCenterAd }) {
  const sent = usePicture(legend);
  const picture = sent.src ? <img alt={ads_name} referrerPolicy="no-referrer" {...sent} /> : <BuiltInBanner />;
  if (!checkUrl(uri)) return picture;
  const open = () => WindowManager.openUrlByDefaultBrowser(/^https?:/i.test(uri) ? uri : `http://${uri}`);
  return (
    <button type="button" title={ads_name} onClick={open}>
      {picture}
    </button>
  );
}

/** Shows the enterprise's banners one after the other. */
export function AppCenterBanners({ ads, isShow }: { ads: readonly AppCenterAd[]; isShow: boolean }) {
  const ownText = useOwnText();
  const banners = ads.length ? ads : [builtIn];
  const [place, setPlace] = useState(0);
  const [isHeld, setHeld] = useState(false);
  const shown = place % banners.length;
  const step = (by: number) => setPlace((shown + by + banners.length) % banners.length);
  useEffect(() => eventBus.addListener('appTabClicked', () => setPlace(0)), []);

  const isPlaying = isShow && !isHeld && banners.length > 1;
  // biome-ignore lint/correctness/useExhaustiveDependencies: each has its time
  useEffect(() => {
    if (!isPlaying) return undefined;
    const timer = setTimeout(() => setPlace(place => place + 1), SHOWN_MS);
    return () => clearTimeout(timer);
  }, [isPlaying, place]);

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: who looks at one holds it still
    <div
      className="app-banners"
      onMouseEnter={() => setHeld(true)}
      onMouseLeave={() => setHeld(false)}
      onFocus={() => setHeld(true)}
      onBlur={() => setHeld(false)}
    >
      {banners.map((ad, at) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the same one may come twice
        <div key={at} className="app-banner" inert={at !== shown}>
          <Banner ad={ad} />
        </div>
      ))}
      {banners.length > 1 && (
        <>
          <button type="button" className="app-banner-step" title={ownText('previous')} onClick={() => step(-1)}>
            <BackIcon width={20} height={20} color="--text-on-fill" />
          </button>
          <button type="button" className="app-banner-step" title={ownText('next')} onClick={() => step(1)}>
            <BackIcon width={20} height={20} color="--text-on-fill" />
          </button>
          <span className="app-banner-count">
            {shown + 1}/{banners.length}
          </span>
          <div className="app-banner-dots">
            {banners.map((_, at) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: they are nothing but places
              <i key={at} className={at === shown ? 'app-banner-dot-shown' : ''} />
            ))}
          </div>
        </>
      )}
    </div>
  );
}
