import type { AskBackEnd, Handlers } from '.';

type Greetings = {
  tells: object;
  calls: { greet: { data: { who: string }; answer: number } };
  callsNow: object;
  events: object;
};

/** Never called. It only compiles while the compiler reports each of these mistakes. */
export function breakTheContract(page: AskBackEnd) {
  // @ts-expect-error nobody declared this name
  page.tell('minimise');
  // @ts-expect-error the field is called `lang`
  page.tell('changeLocale', { language: 'zh-CN' });
  // @ts-expect-error the handler of "greet" is missing
  const none: Handlers<Greetings, object> = { tells: {}, calls: {}, callsNow: {} };
  // @ts-expect-error it answers a number
  const wrong: Handlers<Greetings, object>['calls'] = { greet: ({ who }) => who };
  return [none, wrong];
}
