import type { PageDesktop } from '.';

type Answer = (data: unknown) => unknown;

/** A page's desktop for tests and for pages opened outside the program: it notes what is sent and answers what it was told to. */
function makeMemoryPage() {
  const listeners = new Map<string, Set<(data: unknown) => void>>();
  const stores = new Map<string, unknown>();
  const answers = new Map<string, Answer>();
  const sent: { name: string; data: unknown; about?: string }[] = [];
  const key = (data: unknown) => {
    const { store, key } = data as { store: string; key: string };
    return `${store}/${key}`;
  };
  const ask = (name: string, data?: unknown, about?: string) => {
    sent.push({ name, data, ...(about && { about }) });
    return answers.get(name)?.(data);
  };
  const speak = (about?: string) => ({
    tell: (name: string, data?: unknown) => void ask(name, data, about),
    call: async (name: string, data?: unknown) => await ask(name, data, about),
  });
  answers.set('getSetting', data => stores.get(key(data)));
  answers.set('setSetting', data => void stores.set(key(data), (data as { value: unknown }).value));
  answers.set('deleteSetting', data => void stores.delete(key(data)));
  answers.set('clearSettings', data => {
    for (const stored of [...stores.keys()])
      if (stored.startsWith(`${(data as { store: string }).store}/`)) stores.delete(stored);
  });

  const page = {
    facts: {
      settings: {
        passportUrl: 'http://passport.test',
        passportCredential: 'Y2xpZW50OnNlY3JldA==',
        passwordKey: '',
        bindingUrl: 'http://binding.test',
        statisticsUrl: 'http://statistics.test',
        feedbackUrl: 'http://feedback.test',
        policyUrl: 'http://policy.test',
      },
      platform: 'linux',
      arch: 'x64',
      osType: 'Linux',
      osRelease: '6.1.0',
      version: '3.5.0',
      isDevelopment: false,
      locale: 'zh-CN',
    },
    pathOf: () => null,
    arriving: () => undefined,
    paste: () => void ask('.paste'),
    ...speak(),
    about: speak,
    callNow: (name: string, data?: unknown) => ask(name, data),
    on(name: string, run: (data: unknown) => void) {
      const all = listeners.get(name) ?? new Set();
      listeners.set(name, all.add(run));
      return () => void all.delete(run);
    },
  } as unknown as PageDesktop;

  return {
    page,
    sent,
    /** What the back end answers to a name from now on. */
    answer: (name: string, run: Answer) => void answers.set(name, run),
    /** The back end tells this page something. */
    emit: (name: string, data?: unknown) => {
      for (const run of listeners.get(name) ?? []) run(data);
    },
  };
}

export const memoryPage = makeMemoryPage();
(globalThis as unknown as { tessaly?: PageDesktop }).tessaly ??= memoryPage.page;
