import { Button } from '#/components/kit/Button';
import { ResultHeader } from '#/components/screen/ResultHeader';
import { Screen } from '#/components/screen/Screen';
import { I18n } from '#/core/text/I18n';

/** The cloud can't be asked whether the router belongs to another account. */
export function HolderUnknown({ onRetry }: { onRetry: () => void }) {
  const t = I18n.t;
  return (
    <Screen
      foot={
        <Button type="primary" onPress={onRetry}>
          {t('createNet.restry')}
        </Button>
      }
    >
      <ResultHeader tone="warning" title={t('createNet.holderUnknown')} text={t('createNet.holderUnknownTips')} />
    </Screen>
  );
}
