import type { Subscription } from '../subscription';

/** 8000 from `init`: ready. 6000 from `loginAuth`: `content` holds a token. */
export type CarrierResult = { code: number; content?: string };

/** Signing in with the number of the phone's SIM card, on a page that the carrier draws. */
export type OneKeyLogin = {
  setDebugMode(isOn: boolean): void;
  init(): Promise<CarrierResult>;
  /** Fetches the number ahead of time. */
  preLogin(timeout: number): Promise<CarrierResult>;
  clearPreLoginCache(): void;
  checkVerifyEnable(): Promise<boolean>;
  /** Opens the carrier's page, designed by `config`. Never resolves if the user leaves the page by another button. */
  loginAuth(config: Record<string, unknown>): Promise<CarrierResult>;
  /** Called when the user leaves the carrier's page by one of its other buttons. */
  addLoginListener(listener: (event: { loginBtn: number }) => void): Subscription;
};
