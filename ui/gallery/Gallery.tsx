import { Segmented } from 'antd';
import { type ComponentType, useState } from 'react';
import { createRoot } from 'react-dom/client';
import type { AppLocale, AppTheme } from '../../shared/records';
import { DialogLayer } from '../frame/dialogs';
import { MenuLayer } from '../frame/MenuLayer';
import { setSession } from '../services/session';
import { LocaleContext } from '../texts';
import { applyTheme } from '../theme';
import { GuardedPart } from '../widgets/Guarded';
import { Surroundings } from '../widgets/Surroundings';
import './gallery.css';

/** Every file in `examples/` is a chapter of the page; each of its exported components is an example in it. */
const chapters = import.meta.glob<Record<string, ComponentType>>('./examples/*.tsx', { eager: true });

const address = new URL(location.href);
const chosen = <Value extends string>(name: string, standard: Value) =>
  (address.searchParams.get(name) ?? standard) as Value;

function choose(name: string, value: string) {
  address.searchParams.set(name, value);
  history.replaceState(null, '', address);
}

const spaced = (name: string) => name.replace(/([a-z])([A-Z])/g, '$1 $2');

function Gallery() {
  const [theme, setTheme] = useState<AppTheme>(chosen('theme', 'light'));
  const [lang, setLang] = useState<AppLocale>(chosen('lang', 'zh-CN'));
  applyTheme(theme);
  localStorage.setItem('lang', lang);

  return (
    <LocaleContext value={lang}>
      <Surroundings>
        <div className="gallery">
          <header>
            <h1>Widgets</h1>
            <Segmented<AppTheme>
              options={['light', 'green', 'dark']}
              value={theme}
              onChange={value => {
                choose('theme', value);
                setTheme(value);
              }}
            />
            <Segmented<AppLocale>
              options={['zh-CN', 'en-US']}
              value={lang}
              onChange={value => {
                choose('lang', value);
                setLang(value);
              }}
            />
          </header>
          {Object.entries(chapters).map(([file, examples]) => (
            <section key={file}>
              <h2>{file.replace(/.*\/|\.tsx$/g, '')}</h2>
              {Object.entries(examples).map(([name, Example]) => (
                <figure key={name}>
                  <figcaption>{spaced(name)}</figcaption>
                  <GuardedPart>
                    <Example />
                  </GuardedPart>
                </figure>
              ))}
            </section>
          ))}
        </div>
        <MenuLayer />
        <DialogLayer />
      </Surroundings>
    </LocaleContext>
  );
}

// Some examples need a signed-in user.
setSession({ profile: { id: 1, first_name: '张', last_name: '伟' } });
createRoot(document.getElementById('root') as HTMLElement).render(<Gallery />);
