/*
 * Compares the health mode's schedule with the home's clock and, outside its hours, shows a notice
 * that leads to the schedule's page.
 */
import { LateNotice } from '#/components/screen/LateNotice';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { clockAt } from '#/model/clients/aclRules';
import { hasToldZone } from '#/model/clients/routerZone';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { useHealthTimes } from '../../scene/health/healthTimes';
import { isNowWithin } from '../../scene/health/schedule';

/** Explains why no client is on the Wi-Fi, if its schedule has it off at this hour. */
export default function OffHours({ home }: { home: NetworkRecord }) {
  const t = I18n.t;
  const { time } = useHealthTimes(home, 0).data ?? {};
  // Shows nothing until the schedule is read, or if the router's zone isn't known: the phone may
  // be in another zone, and its hour could be wrong for the home.
  if (!time || !hasToldZone(home) || isNowWithin(time, clockAt(home.timezone))) return null;
  return (
    <LateNotice
      icon="clock"
      text={t('healtMode.offNowByHours', { name: t('healtMode.title') })}
      action={t('healtMode.editTitle')}
      onAction={() => navigate('HealthModePage', { network: home })}
    />
  );
}
