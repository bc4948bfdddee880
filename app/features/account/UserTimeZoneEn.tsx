import { useRoute } from '@react-navigation/native';
import { useMemo, useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { toast } from '#/core/helpers/toast';
import { back } from '#/core/navigation';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { getPhoneTimeZone } from '#/platform/phone';
import { upDataeAccountInfo } from '#/services/cloud/accountInfo';
import { addToLogin } from './accountState';
import { PickList } from './PickList';
import { refusalOf } from './refusals';
import { phoneZone, type TimeZone, zonePicks, zonesAround } from './timeZones';
import { useAccountState } from './useAccountState';

type Params = {
  chosen?: string;
  /** Takes the chosen zone; without it the zone becomes the account's. */
  setTimeZone?: (zone: TimeZone) => void;
};

export default function UserTimeZoneEn() {
  const route = useRoute();
  const { chosen, setTimeZone } = (route.params ?? {}) as Params;
  const own = useAccountState('nimboAuth')?.timeZone;
  const [saving, setSaving] = useState(false);
  useHeader({ title: I18n.t('userCenterIntl.timeZone') });
  const now = chosen ?? own ?? '';
  const items = useMemo(zonePicks, []);
  const near = useMemo(() => {
    const here = phoneZone(getPhoneTimeZone()).key;
    return [here, ...zonesAround([now, here])];
  }, [now]);

  const choose = async (zone: TimeZone) => {
    if (setTimeZone) setTimeZone(zone);
    else {
      const key = store.getState().app.nimboAuth?.key;
      setSaving(true);
      const reply = await upDataeAccountInfo({ timeZone: zone.key });
      setSaving(false);
      if (!reply.success) return toast.showCenterTips(refusalOf(reply), 4000);
      addToLogin(key, { timeZone: zone.key });
    }
    back(route);
  };

  return (
    <>
      <PickList items={items} near={near} chosen={now} onChoose={({ zone }) => choose(zone)} />
      <LoadingModal visible={saving} />
    </>
  );
}
