import { RefreshControl, ScrollView, StyleSheet, Text, View } from 'react-native';
import { Button } from '#/components/kit/Button';
import type { Drawing } from '#/components/picture/drawing';
import { Picture } from '#/components/picture/Picture';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { RepeaterAway, useRepeaterAway } from './RepeaterAway';

const newRouter: Drawing = { kind: 'one', icon: 'router-wireless', mark: { icon: 'plus', tone: 'primary' } };

type Props = {
  isPulled?: boolean;
  onRefresh?: () => void;
  onAdd: () => void;
  /** Only if no user is signed in: he may have a home. */
  onSignIn?: () => void;
  /** Why the user's networks aren't shown here. */
  note?: string;
};

/**
 * Shown to a user who has no home or isn't signed in: offers to add the first router. If the one that he has just set
 * up isn't online yet, says so.
 */
export const NoHome = ({ isPulled = false, onRefresh, onAdd, onSignIn, note }: Props) => {
  const isRouterComing = !!useRepeaterAway()?.ssid && !onSignIn;
  return (
    <ScrollView
      contentContainerStyle={styles.page}
      refreshControl={onRefresh && <RefreshControl refreshing={isPulled} onRefresh={onRefresh} />}
    >
      <Picture source={newRouter} style={styles.picture} />
      {isRouterComing ? (
        <RepeaterAway />
      ) : (
        <View style={styles.words}>
          <Text role="heading" style={styles.title}>
            {I18n.t('project.unFoundDevice')}
          </Text>
          <Text style={styles.text}>{I18n.t('home.addText')}</Text>
          {note ? <Text style={styles.text}>{note}</Text> : null}
        </View>
      )}
      <Button type={isRouterComing ? undefined : 'primary'} size="large" onPress={onAdd} style={styles.button}>
        {I18n.t('createNet.addRouter')}
      </Button>
      {onSignIn ? (
        <Button type="text" onPress={onSignIn}>
          {I18n.t('home.haveRouter')}
        </Button>
      ) : null}
    </ScrollView>
  );
};

const styles = StyleSheet.create({
  page: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', gap: space.xl, padding: space.xl },
  picture: { maxWidth: 220 },
  words: { gap: space.s, maxWidth: 320 },
  title: { ...type.title, textAlign: 'center' },
  text: { ...type.text, color: Colors.text2, textAlign: 'center' },
  button: { height: 52, maxWidth: '100%' },
});
