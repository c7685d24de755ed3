import { getProfile, requestToken, setSignedInData } from '.';

/** Signs the page in to the account's own enterprise. */
export async function signIn({ login, password }: { login: string; password: string }) {
  await requestToken(login, password, 'password');
  setSignedInData(await getProfile());
}
