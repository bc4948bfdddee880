import { Unanswered } from '#/core/changes/ensureSuccess';
import { type ChangeProgress, runSteps, type Step } from '#/core/changes/runSteps';
import { saying, type Told } from '#/core/changes/runStepsAndReport';
import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { isDefaultVlan } from '../config/cloudVlans';
import { alongSteps, type Silence } from './addressesAlong';
import { eachOf, takeAll } from './asking';
import { type MovedWifi, readUsers, type Users, wifiChange } from './limits';
import { passingOn } from './memberPorts';
import { guestSteps } from './reach';

/**
 * Switches on the way to the access points may not know the VLAN of a Wi-Fi: another tool may have moved it there, too. `isNew`: they
 * have to. Whoever only changes its password isn't kept from that by a switch that can't be read: then it gives false.
 */
export const lettingThrough = (
  network: NetworkRecord,
  ssid: string,
  vlan: string,
  isNew: boolean,
): Step | undefined => {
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
    await takeAll(steps ?? []).catch(refuse);
    return !!steps;
  };
  return { run };
};

/**
 * The clients of a Wi-Fi need their way at once. Who refuses it keeps nobody from the other steps: it is tried again after them, and
 * said beside what they say.
 */
export const passVlanFirst = (passVlan: Step | undefined, steps: Told[]): Told[] => {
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
    { run: async () => (fault || isUnseen) && passVlan.run(), left: '' },
  ];
};

export type FollowedWifi = MovedWifi & { isGuests: boolean; wereGuests: boolean };

/**
 * Lasts as long as a form: how far what goes by addresses has followed its Wi-Fi, and who was where before that was first written, as the
 * cloud forgets a VLAN that nobody is in any more; and the VLANs that were closed for its guests.
 */
export type Following = { begun?: ChangeProgress; users?: Users; closed?: string[]; silence?: Silence };

/**
 * What a Wi-Fi needs in its VLAN, when another tool than the project's page has saved or deleted it: guests stay out of the other
 * networks, switches let the VLAN through to the access points, and its speed limit and what else goes by its addresses go
 * along, or end. Whoever gets the VLAN next would have them.
 */
export const updateWifiDependents = async (
  network: NetworkRecord,
  { isGuests, wereGuests, ...moved }: FollowedWifi,
  following: Following = {},
): Promise<void> => {
  following.begun ??= {};
  following.silence ??= {};
  const { begun, silence, users: before } = following;
  const { was, is } = moved;
  const left = is ? 'EditNetInfo.limitStays' : 'NetSceneSmart.restStays';

  const isMoved = was?.vlan !== is?.vlan;
  // A new name or password alone doesn't close a guests' VLAN that somebody has opened.
  if (following.closed || isMoved || isGuests !== wereGuests) {
    const closed = following.closed ?? (was && wereGuests ? [was.vlan] : []);
    const own = is && isGuests ? [is.vlan] : [];
    following.closed = [...closed, ...own];
    await takeAll(guestSteps(network, closed, own)).catch((error) => {
      throw saying(is && !(error instanceof Unanswered) ? 'EditNetInfo.notApart' : left, error);
    });
    following.closed = own;
  }

  const follow = async () => {
    if (!isMoved && was?.name === is?.name && !before) return [];
    return alongSteps(network, wifiChange(await readUsers(network, before), moved), silence);
  };
  const passVlan = is && lettingThrough(network, is.name, is.vlan, isMoved);
  const settle = async () => {
    // Its clients need the way, also where nobody can tell what follows.
    const steps = await follow().catch((error) => eachOf([async () => passVlan?.run(), () => Promise.reject(error)]));
    return passVlanFirst(passVlan, steps ?? []);
  };
  await runSteps(begun, is, settle).catch((error) => {
    const [next]: Told[] = begun.way?.left ?? [];
    throw saying(next?.left ?? left, error);
  });
};
