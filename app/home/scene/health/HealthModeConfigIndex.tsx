import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Empty } from '#/components/screen/Empty';
import { IconTile } from '#/components/screen/IconTile';
import { Screen } from '#/components/screen/Screen';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { isLookOnly, LookOnly } from '../../shared/LookOnly';
import { kinds } from './kinds';

/**
 * Shown while the home has no hours at which its Wi-Fi is on, or its radios are quiet: explains what they do, and lets
 * the user add some.
 */
export default function HealthModeConfigIndex({ route }: ScreenProps<'HealthModeConfigIndex'>) {
  const t = I18n.t;
  const { network, type: setType } = route.params;
  const { icon, title, content, none } = kinds[setType];
  useHeader({ title: t(title), subtitle: network.networkName });
  return (
    <Screen
      foot={
        <Button
          type="primary"
          disabled={isLookOnly(network)}
          onPress={() => navigate('HealtModeCreate', { network, setType, type: 'add' })}
        >
          {t('healtMode.add')}
        </Button>
      }
    >
      <LookOnly network={network} />
      <Empty picture={<IconTile name={icon} size={112} round />} title={t(none)} text={t(content)} />
    </Screen>
  );
}
