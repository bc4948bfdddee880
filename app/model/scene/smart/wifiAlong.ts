import { Unanswered } from '#/core/changes/ensureSuccess';
import { type ChangeProgress, runSteps, type Step } from '#/core/changes/runSteps';
import { type ReportedStep, withLeftText } from '#/core/changes/runStepsAndReport';
import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { isDefaultVlan } from '../config/cloudVlans';
import { alongSteps, type Silence } from './addressesAlong';
import { runAllSteps, tryAll } from './asking';
import { type MovedWifi, readUsers, type Users, wifiChange } from './limits';
import { passingOn } from './memberPorts';
import { guestSteps } from './reach';

/**
 * Returns the step that makes the switches carry a Wi-Fi's VLAN to the access points. If the switches can't be read, it throws
 * for a new VLAN (`isNew`), else returns false: a new password can still be saved.
 */
export const passVlanStep = (network: NetworkRecord, ssid: string, vlan: string, isNew: boolean): Step | undefined => {
  if (isDefaultVlan(Number(vlan))) return undefined;
  const refuse = (error: unknown) => {
    if (error instanceof Unanswered) throw error;
    console.log('the switches do not pass on', ssid, error);
    throw new Error(I18n.t('NetSceneSmart.notPassedOn', { ssid }));
  };
  const run = async () => {
    const steps = await passingOn(network, { vlan: Number(vlan) }).catch((error) =>
      isNew ? refuse(error) : undefined,
    );
    await runAllSteps(steps ?? []).catch(refuse);
    return !!steps;
  };
  return { run };
};

/**
 * Puts `passVlan` before the other steps, because clients need it at once. If it is refused, the others still run, and it is
 * tried again at the end. If one of them fails too, the user reads both errors.
 */
export const passVlanFirst = (passVlan: Step | undefined, steps: ReportedStep[]): ReportedStep[] => {
  if (!passVlan) return steps;
  let fault: Error | undefined;
  let isUnseen = false;
  const begin = async () => {
    const isSeen = await passVlan.run().catch((error) => {
      if (error instanceof Unanswered) throw error;
      fault = error;
    });
    isUnseen = isSeen === false;
  };
  const sayBoth = (error: Error) => {
    throw error instanceof Unanswered || !fault ? error : new Error(sentences(reasonOf(error), fault.message));
  };
  return [
    { run: begin },
    ...steps.map((step) => ({ ...step, run: () => step.run().catch(sayBoth) })),
    { run: async () => (fault || isUnseen) && passVlan.run(), leftText: '' },
  ];
};

export type WifiChange = MovedWifi & { isGuests: boolean; wereGuests: boolean };

/** How far the settings that depend on a Wi-Fi have followed it. It lasts as long as a form. */
export type DependentsProgress = {
  progress?: ChangeProgress;
  /** The businesses before the Wi-Fi was first written: the cloud forgets a VLAN that nobody uses any more. */
  users?: Users;
  /** The VLANs that were blocked for its guests. */
  closed?: string[];
  silence?: Silence;
};

/**
 * Adapts what depends on a Wi-Fi after another tool than the project's page has saved or deleted it. Guests are blocked from
 * other networks, and switches pass the VLAN on to the access points. The speed limit and other settings by address move along or
 * are deleted: otherwise the next business in the VLAN would get them.
 */
export const updateWifiDependents = async (
  network: NetworkRecord,
  { isGuests, wereGuests, ...moved }: WifiChange,
  following: DependentsProgress = {},
): Promise<void> => {
  following.progress ??= {};
  following.silence ??= {};
  const { progress, silence, users: before } = following;
  const { oldBusiness: oldWifi, newBusiness: newWifi } = moved;
  const left = newWifi ? 'EditNetInfo.limitStays' : 'NetSceneSmart.restStays';

  const isMoved = oldWifi?.vlan !== newWifi?.vlan;
  // If only the name or password is new, a guests' VLAN that another user has opened stays open.
  if (following.closed || isMoved || isGuests !== wereGuests) {
    const closed = following.closed ?? (oldWifi && wereGuests ? [oldWifi.vlan] : []);
    const guestVlans = newWifi && isGuests ? [newWifi.vlan] : [];
    following.closed = [...closed, ...guestVlans];
    await runAllSteps(guestSteps(network, closed, guestVlans)).catch((error) => {
      throw withLeftText(newWifi && !(error instanceof Unanswered) ? 'EditNetInfo.notApart' : left, error);
    });
    following.closed = guestVlans;
  }

  const follow = async () => {
    if (!isMoved && oldWifi?.name === newWifi?.name && !before) return [];
    return alongSteps(network, wifiChange(await readUsers(network, before), moved), silence);
  };
  const passVlan = newWifi && passVlanStep(network, newWifi.name, newWifi.vlan, isMoved);
  const settle = async () => {
    // The clients need the VLAN, even if the other steps can't be worked out.
    const steps = await follow().catch((error) => tryAll([async () => passVlan?.run(), () => Promise.reject(error)]));
    return passVlanFirst(passVlan, steps ?? []);
  };
  await runSteps(progress, newWifi, settle).catch((error) => {
    const [next]: ReportedStep[] = progress.steps?.remaining ?? [];
    throw withLeftText(next?.leftText ?? left, error);
  });
};
