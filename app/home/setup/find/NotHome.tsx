import { Button } from '#/components/kit/Button';
import { ResultHeader } from '#/components/screen/ResultHeader';
import { Screen } from '#/components/screen/Screen';
import { I18n } from '#/core/text/I18n';

/** Tells the user that the Wi-Fi belongs to a device for installers, not to a home router. */
export const NotHome = ({ ssidName: name, onChooseOther }: { ssidName: string; onChooseOther: () => void }) => (
  <Screen
    foot={
      <Button type="primary" onPress={onChooseOther}>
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
