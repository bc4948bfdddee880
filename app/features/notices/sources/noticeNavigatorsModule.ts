// Where alarms lead. The alarms themselves come first: so they do in the list of messages.
import './nimboWarn';
import './openOffline';
import './openChannels';
import './openIpConflict';
import './openCommunity';
