import { useRoute } from '@react-navigation/native';
import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { toast } from '#/core/helpers/toast';
import { back } from '#/core/navigation';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { upDataeAccountInfo } from '#/services/cloud/accountInfo';
import { addToLogin } from './accountState';
import { PickList } from './PickList';
import { refusalOf } from './say';
import { countriesOf, type TimeZone, timeZones } from './timeZones';
import { useAccountState } from './useAccountState';

const items = timeZones.map((zone) => ({
  key: zone.key,
  title: zone.value,
  note: countriesOf(zone.key).slice(0, 60) || zone.key,
  words: `${zone.key} ${countriesOf(zone.key)}`,
  zone,
}));

type Params = {
  chosen?: string;
  /** Takes the chosen zone; without it the zone becomes the account's. */
  setTimeZone?: (zone: TimeZone) => void;
};

export default function UserTimeZoneEn() {
  const { chosen, setTimeZone } = (useRoute().params ?? {}) as Params;
  const own = useAccountState('nimboAuth')?.timeZone;
  const [saving, setSaving] = useState(false);
  useHeader({ title: I18n.t('userCenterIntl.timeZone') });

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
    back();
  };

  return (
    <>
      <PickList items={items} chosen={chosen ?? own ?? ''} onChoose={({ zone }) => choose(zone)} />
      <LoadingModal visible={saving} />
    </>
  );
}
