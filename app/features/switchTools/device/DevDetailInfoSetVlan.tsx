/*
 * Keeps the choice in local state, starting from the port's present VLAN, and draws the switch's
 * VLANs as rows to pick from. Nothing reaches the opener until `confirm` calls its callback and
 * goes back, so leaving by another way drops the choice.
 */
import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { useVlans } from '#/components/switch/useVlans';
import { getDeviceName } from '#/core/helpers/deviceInfo';
import { back, navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';

/**
 * Lets the user choose a port's VLAN among those of the switch, or add one to the switch. The choice isn't saved here,
 * but handed to the form that opened the screen (`setVlanObj`).
 */
export default function DevDetailInfoSetVlan({ route }: ScreenProps<'DevDetailInfoSetVlan'>) {
  const t = I18n.t;
  const { item, vlanValue, setVlanObj } = route.params;
  const query = useVlans(route.params);
  useHeader({
    title: t('switch.selectVlanTips'),
    subtitle: getDeviceName(item),
    right: {
      label: t('switch.newVLAN'),
      onPress: () => navigate('DevDetailInfoAddVlan', route.params),
    },
  });
  // Made a number because the rows compare it with `===`: a value of "20" has to become 20 for the
  // row of VLAN 20 to be marked.
  const [chosenVlan, setChosenVlan] = useState(Number(vlanValue));
  const confirm = () => {
    setVlanObj(chosenVlan);
    back(route);
  };
  // Save appears once the VLANs have been read, and stays disabled while the choice equals the
  // present VLAN, so an unchanged value isn't handed back.
  return (
    <Screen
      refreshing={query.isRefetching}
      onRefresh={() => void query.refetch()}
      foot={
        query.data ? (
          <Button type="primary" disabled={chosenVlan === Number(vlanValue)} onPress={confirm}>
            {t('common.save')}
          </Button>
        ) : undefined
      }
    >
      <Reading query={query} failure={t('switch.vlansUnread')}>
        {({ vlans }) => (
          <Rows>
            {vlans.map((id) => (
              <Row key={id} title={`VLAN ${id}`} chosen={id === chosenVlan} onPress={() => setChosenVlan(id)} />
            ))}
          </Rows>
        )}
      </Reading>
    </Screen>
  );
}
