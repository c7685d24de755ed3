import { desktop } from '../../../desktop/page';
import { ArrowRightIcon } from '../../icons';
import { WindowManager } from '../../services/windowManager';
import { useText } from '../../texts';

const links = [
  ['serviceAgreement', 'serviceUrl'],
  ['privacyPolicy', 'privacyUrl'],
] as const;

export function AboutAppSection() {
  const text = useText();
  return (
    <>
      <h2>
        {text('aboutTessaly')} {desktop.facts.version}
      </h2>
      {links.map(([label, address]) => (
        <button
          key={label}
          type="button"
          className="settings-link"
          onClick={() => text(address) && WindowManager.openUrlByDefaultBrowser(text(address))}
        >
          {text(label)}
          <ArrowRightIcon width={16} height={16} color="--Ic07" />
        </button>
      ))}
    </>
  );
}
