import '#/platform/random';
import '#/start/main';
import { registerRootComponent } from 'expo';
import { Root } from '#/start/Root';

registerRootComponent(Root);
