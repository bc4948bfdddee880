import '#/platform/random';
import '#/start/main';
import { registerRootComponent } from 'expo';
import { Root } from '#/start/Root';
import { bringSharedCode } from '#/start/sharedCode';

registerRootComponent(Root);
bringSharedCode();
