import { Button } from '#/components/kit/Button';
import { ResultHeader } from '#/components/screen/ResultHeader';
import { Screen } from '#/components/screen/Screen';
import { I18n } from '#/core/text/I18n';

/** The Wi-Fi belongs to devices for installers. */
export const NotHome = ({ ssidName: name, onBack }: { ssidName: string; onBack: () => void }) => (
  <Screen
    foot={
      <Button type="primary" onPress={onBack}>
        {I18n.t('createNet.chooseOtherWifi')}
      </Button>
    }
  >
    <ResultHeader
      tone="warning"
      title={I18n.t('createNet.notHomeRouter', { name })}
      text={I18n.t('createNet.notHomeRouterTips')}
    />
  </Screen>
);
