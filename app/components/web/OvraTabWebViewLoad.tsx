import { ServicedPage } from './ServicedPage';

type Props = { uri: string; navigation?: unknown };

/** A page of the cloud that fills a tab. */
export const OvraTabWebViewLoad = ({ uri, navigation }: Props) => <ServicedPage uri={uri} navigation={navigation} />;
