import { ScrollView, type ScrollViewProps } from 'react-native';
import { FaultyFieldsContext } from './fieldContext';
import { useFaultyFields } from './useFaultyFields';

/** Holds the fields and the main button of a form in a sheet. On a page, `Screen` does the same. */
export function FormScroll(props: ScrollViewProps) {
  const { scroll, faultyFields } = useFaultyFields();
  return (
    <FaultyFieldsContext.Provider value={faultyFields}>
      <ScrollView ref={scroll} keyboardShouldPersistTaps="handled" {...props} />
    </FaultyFieldsContext.Provider>
  );
}
