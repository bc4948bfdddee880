/*
 * Builds a screen's navigation options, whose `header` function draws a `HeaderBar` from the fixed
 * options and the current route.
 */
import type { ViewStyle } from 'react-native';
import { HeaderBar } from '../header/HeaderBar';
import { type StackEntry, stackEntries } from '../header/stackEntries';

type Options = {
  title?: string;
  headLeftOptions?: (StackEntry | null | undefined)[] | null;
  headRightOptions?: (StackEntry | null | undefined)[] | null;
  headerStyleOptions?: ViewStyle;
};

type Params = { title?: string; showLeftButton?: boolean };
type HeaderProps = { route: { params?: object }; navigation: { goBack: () => void }; back?: unknown };

/**
 * Returns the navigation's settings for a screen whose header has `headLeftOptions` and `headRightOptions`, lists of
 * buttons, beside its title.
 */
export const StackOptions = (_screen: unknown, options: Options = {}) => ({
  title: options.title ?? '',
  headerShown: true,
  // A back handler is passed only if the navigation has a screen to go back to.
  header: ({ route, navigation, back }: HeaderProps) => {
    // The route's title is used only if the options have none: an empty string in the options
    // still wins. `showLeftButton` false removes both the back button and `headLeftOptions`.
    const { title = '', showLeftButton = true } = (route.params ?? {}) as Params;
    return (
      <HeaderBar
        title={options.title ?? title}
        noBack={!showLeftButton}
        left={showLeftButton ? stackEntries(options.headLeftOptions) : undefined}
        onBack={back ? navigation.goBack : undefined}
        right={stackEntries(options.headRightOptions)}
        style={options.headerStyleOptions}
      />
    );
  },
});
