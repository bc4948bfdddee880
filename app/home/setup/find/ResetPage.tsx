import type { ReactNode } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Picture } from '#/components/picture/Picture';
import { Card } from '#/components/screen/Card';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import { goBackToPage } from '#/core/helpers/goBack';
import { I18n } from '#/core/text/I18n';

type Props = {
  title: string;
  heading: string;
  onDone?: () => void;
  /** Above the advice: why the router has to be reset. */
  children?: ReactNode;
};

/** Ends the setup with an explanation how to reset the router, because it can't be set up before that. */
export function ResetPage({ title, heading, onDone, children }: Props) {
  const t = I18n.t;
  const leave = () => {
    onDone?.();
    goBackToPage(undefined, 'HomeTabs');
  };
  useHeader({ title });
  return (
    <Screen
      foot={
        <Button type="primary" onPress={leave}>
          {t('common.complete')}
        </Button>
      }
    >
      {children}
      <Card style={styles.card}>
        <Text role="heading" style={[type.title, styles.centred]}>
          {heading}
        </Text>
        <Picture
          source={{ kind: 'one', icon: 'router-wireless', mark: { icon: 'restart', tone: 'warning' } }}
          style={styles.picture}
        />
        <Text style={[type.text, styles.centred]}>{t('createNet.resetFactoryTips')}</Text>
      </Card>
    </Screen>
  );
}

const styles = StyleSheet.create({
  card: { alignItems: 'center' },
  picture: { width: 160 },
  centred: { textAlign: 'center' },
});
