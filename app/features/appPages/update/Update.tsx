import { StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Progress } from '#/components/kit/Progress';
import { RotatingCircles } from '#/components/picture/RotatingCircles';
import { Card } from '#/components/screen/Card';
import { Empty } from '#/components/screen/Empty';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import type { ScreenProps } from '#/core/navigation';
import { I18n, withUnit } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { getAppVersion } from '#/platform/phone';
import { checkKorimoUpdate } from './release';
import { useInstall } from './useInstall';

/** Shows whether there is a newer version and what is new, and installs it. */
export default function Update({ route }: ScreenProps<'Update'>) {
  const { beta = false } = route.params ?? {};
  useHeader({ title: I18n.t(beta ? 'home.getExpVersion' : 'userCenterIntl.update') });
  const query = useRead(['update', beta ? 'beta' : 'release'], () => checkKorimoUpdate({ beta }));
  const { percent, error, start } = useInstall(query.data);
  const busy = percent !== undefined;
  const button = (
    <Button type="primary" loading={busy} onPress={() => void start()}>
      {I18n.t(busy ? 'update.running' : 'update.now')}
    </Button>
  );
  return (
    <Screen foot={query.data?.hasNew ? button : undefined}>
      <Reading
        query={query}
        loading={<RotatingCircles />}
        failure={I18n.t('update.unknown')}
        isEmpty={({ hasNew }) => !hasNew}
        empty={
          <Empty
            icon="chenggong"
            title={I18n.t('update.latest')}
            text={I18n.t('home.versionIs', { appVersionEn: getAppVersion() })}
          />
        }
      >
        {({ version, notes = [] }) => (
          <>
            {error ? <Notice tone="danger" text={error} /> : null}
            <Card
              title={I18n.t('home.versionIs', { appVersionEn: version })}
              more={I18n.t('update.yours', { version: getAppVersion() })}
            >
              {notes.map((note) => (
                <Text key={note} style={type.text}>
                  {note}
                </Text>
              ))}
            </Card>
            {busy ? (
              <Card style={styles.progress}>
                <Text style={type.figure}>{withUnit(percent, '%')}</Text>
                <Progress percent={percent} />
              </Card>
            ) : null}
          </>
        )}
      </Reading>
    </Screen>
  );
}

const styles = StyleSheet.create({ progress: { alignItems: 'stretch' } });
