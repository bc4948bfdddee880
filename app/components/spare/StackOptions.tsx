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

/** The header options of a screen that describes its header by lists of entries. */
export const StackOptions = (_screen: unknown, options: Options = {}) => ({
  title: options.title ?? '',
  headerShown: true,
  header: ({ route, navigation, back }: HeaderProps) => {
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
