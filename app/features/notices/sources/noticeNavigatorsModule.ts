// The pages that alarms open. The alarms come first, as in the list of messages.
import './nimboWarn';
import './openOffline';
import './openChannels';
import './openIpConflict';
import './openCommunity';
