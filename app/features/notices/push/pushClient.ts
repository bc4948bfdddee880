import { Constant } from '#/core/constants/Constant';
import { type Push, push } from '#/platform/push';
import { hasModuleSkills, moduleSkills } from './moduleSkills';

/** The push service. The international edition has it only in builds with the module. */
export const pushService = (): Push | undefined =>
  !Constant.isIntlVersion() || hasModuleSkills(moduleSkills.jpush) ? push : undefined;

/** Removes the number from the application's icon. */
export const setBadge = (_?: unknown) => pushService()?.setBadge({ badge: 0, appBadge: 0 });

export const getRegistrationID = (callback: (id: string) => void) =>
  void pushService()
    ?.getRegistrationID()
    .then(callback, (error) => console.log('not known to the push service', error));

/** Sets the name under which the service reaches the phone. */
export const setAlias = (alias: string, sequence = 0) => pushService()?.setAlias({ sequence, alias });

export const addNotificationListener = (listener: Parameters<Push['addNotificationListener']>[0]) =>
  void pushService()?.addNotificationListener(listener);
export const addTagAliasListener = (listener: Parameters<Push['addTagAliasListener']>[0]) =>
  void pushService()?.addTagAliasListener(listener);
