import { useState } from 'react';
import { LocalStoreManager } from '../services/stores/localStoreManager';
import { later } from '../widgets/later';
import { AutoLoginView } from './AutoLoginView';
import { restoreSession } from './entering';

const SignInPages = later(async () => (await import('./SignInPages')).SignInPages);

/** Loads the pages before they are drawn, if this start is going to need them. */
export const preloadPages = async () => LocalStoreManager.getAutoLoginInfo() || SignInPages.preload();

/** The main window until somebody is signed in. Whoever is signed in automatically doesn't wait for the pages' code. */
export function LoginWindow() {
  const [isAutomatic, setAutomatic] = useState(restoreSession);
  return isAutomatic ? <AutoLoginView onFail={() => setAutomatic(false)} /> : <SignInPages />;
}
