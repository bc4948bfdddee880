import { I18n } from '#/core/text/I18n';

export type FindDevErrorAdvice = {
  advice1?: string;
  advice2?: string;
  /** The self-check is offered. */
  needButton?: boolean;
  /** What the self-check looks at. */
  type?: 'type254' | 'type253';
};

/** The reason, and what the self-check looks at. */
const reasons = new Map([
  ['kestroTimeoutErrorS', ['domain.apCannotGetIp', 'type254']],
  ['kestroTimeoutError', ['domain.cannotConnectDev', 'type254']],
  ['kestroPostError', ['domain.cannotGetInfo', 'type253']],
] as const);

/**
 * Returns texts that tell the user what he can do if no device was found, or {} if there is nothing to advise.
 * `isMeteredConnection`: the phone uses mobile data, which he should switch off.
 */
export const getFindDevErrorAdvice = (
  isMeteredConnection: boolean,
  errorKind: string | undefined,
  platform: string,
): FindDevErrorAdvice => {
  if (errorKind === 'oldDeviceError') {
    const [advice1, advice2] = ['domain.plsUpdateRetry1', 'domain.plsUpdateRetry2'].map((key) => I18n.t(key));
    return { advice1, advice2, needButton: false };
  }
  const [reason, type] = reasons.get(errorKind as 'kestroPostError') ?? [];
  if (!reason) return {};
  const remedy = platform === 'android' ? 'domain.plsClickNetCheck' : 'domain.plsClickRetry';
  return {
    advice1: I18n.t(isMeteredConnection ? 'domain.noFoundNetDev' : reason),
    advice2: I18n.t(isMeteredConnection ? 'domain.plsCloseDataNet' : remedy),
    needButton: true,
    type,
  };
};
