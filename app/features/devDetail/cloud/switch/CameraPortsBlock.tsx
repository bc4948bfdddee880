import { View } from 'react-native';
import { Card } from '#/components/screen/Card';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { I18n } from '#/core/text/I18n';
import { CameraPortRow } from './CameraPortRow';
import type { CameraPort } from './cameraPorts';

type Props = { ports: CameraPort[]; onPress: (port: CameraPort) => void };

export const CameraPortsBlock = ({ ports, onPress }: Props) => (
  <Card title={I18n.t('devDetailIntl.CCTV')} badge={<StatusBadge tone="primary" text={`${ports.length}`} />}>
    <View>
      {ports.map((port) => (
        <CameraPortRow key={port.interfaceGist} port={port} onPress={onPress} />
      ))}
    </View>
  </Card>
);
