import { Text } from 'react-native';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { ResultHeader } from '#/components/screen/ResultHeader';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import { usesMail } from '#/features/account';

/** Tells the user to ask his provider, because the router can't find out how it gets Internet. */
export function NoAnswerFromLine({ onRetry }: { onRetry: () => void }) {
  const t = I18n.t;
  const isDomestic = !usesMail();
  return (
    <Screen
      foot={
        <Button type="primary" onPress={onRetry}>
          {t('createNet.restry')}
        </Button>
      }
    >
      <ResultHeader tone="warning" title={t('createNet.netNotAccess')} text={t('createNet.netNotAccessTips')} />
      {isDomestic ? (
        <Card>
          {['dianxin', 'yidong', 'liantong'].map((provider) => (
            <Text key={provider} style={type.text}>
              {t(`createNet.${provider}`)}
            </Text>
          ))}
        </Card>
      ) : null}
    </Screen>
  );
}
