import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { ResultHeader } from '#/components/screen/ResultHeader';
import { Screen } from '#/components/screen/Screen';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';

/** The bridges belong to their project now. */
export default function BridgeAddSuccess() {
  const t = I18n.t;
  useHeader({ title: t('netBridgeMng.createBridgeProject') });
  return (
    <Screen
      foot={
        <Button type="primary" onPress={() => navigate('HomeTabs')}>
          {t('netBridgeMng.returnHome')}
        </Button>
      }
    >
      <ResultHeader tone="success" title={t('netBridgeMng.bridgesAdded')} text={t('netBridgeMng.bridgesAddedText')} />
    </Screen>
  );
}
