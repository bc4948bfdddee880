import { StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import { Card } from '#/components/screen/Card';
import { Screen } from '#/components/screen/Screen';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { getAppName } from '#/platform/phone';
import { share } from '#/platform/sharing';
import { getSession } from '#/services/cloud/pageSession';
import { getWebPages } from '#/services/cloud/webPages';

/**
 * Shows a message that invites a colleague to the application, and sends it. The message names the user's account, so
 * that the colleague can share his projects with it.
 */
export default function Invitation() {
  useHeader({ title: I18n.t('share.inviteTitle') });
  const { account } = getSession();
  const words = I18n.t(account ? 'share.inviteWords' : 'share.appText', { appName: getAppName(), account });
  const send = () =>
    share({ title: getAppName(), text: words, url: getWebPages().download }).catch((error) =>
      toast.showCenterTips((error as Error).message),
    );
  return (
    <Screen
      foot={
        <Button type="primary" onPress={() => void send()}>
          {I18n.t('share.invite')}
        </Button>
      }
    >
      <Card style={styles.card}>
        <Picture source={getImage(I18n.t('imgPath.Project5_Project_TryShareDemo'))} style={styles.picture} />
        <Text role="heading" style={type.title}>
          {I18n.t('share.inviteHead')}
        </Text>
        <Text style={styles.text}>{I18n.t('share.inviteText')}</Text>
      </Card>
      <Card title={I18n.t('share.inviteMessage')}>
        <Text style={type.text}>{words}</Text>
      </Card>
    </Screen>
  );
}

const styles = StyleSheet.create({
  card: { alignItems: 'center', gap: space.m },
  picture: { width: '100%', height: 120 },
  text: { ...type.text, color: Colors.text2, textAlign: 'center' },
});
