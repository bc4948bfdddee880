import { demandWriting, networkOf } from '../cloudWorld';
import { route } from '../routes';

// The web page with a network's topology. The login key is in its address.

route('POST', '/service/api/topology/:groupId/unknown', (request) => {
  const network = demandWriting(request, networkOf(request, request.params.groupId));
  delete network.documents.unknownDevice;
  return {};
});

/**
 * Runs in the web page, after `make` and `tell`. Returns the elements of the map. With `canSelectDevType` devices of
 * these types can be ticked; `/topoFind` asks whether the map is complete.
 */
export const readMap = `async()=>{
  const fields=new URLSearchParams(location.hash.split('?')[1]), group=fields.get('groupId');
  const ask=async(method,route)=>(await fetch('/cloud/cx/proxy/nimbo/key/'+fields.get('accessKey'),{method:'POST',
    headers:{'content-type':'application/json'},body:JSON.stringify({method,route,data:{}})})).json();
  const box=(name,text,depth)=>{
    const card=make('section',{style:'box-sizing:border-box;margin-left:'+depth*16+'px;width:calc(100% - '+depth*16+'px)'});
    card.append(make('b',{textContent:name}),make('p',{textContent:text}));
    return card;
  };
  const parsed=(name)=>JSON.parse(fields.get(name)||'[]'), types=parsed('canSelectDevType'), chosen=parsed('selectedSnList');
  const ticks=[];
  const withTick=(card,device)=>{
    if(!types.includes(device.isVirtualDev?device.swType:device.deviceType))return card;
    const tick=make('input',{type:'checkbox',checked:chosen.includes(device.deviceSn),style:'float:right;width:22px;height:22px;margin:16px'});
    tick.setAttribute('aria-label',card.querySelector('b').textContent);
    ticks.push([tick,device]);
    tick.onchange=()=>tell({command:'deviceSelected',payload:{params:{
      deviceList:ticks.filter(([one])=>one.checked).map(([,one])=>one)}}});
    card.prepend(tick);
    return card;
  };
  const isPoint=({commonType})=>fields.get('excludeap')==='true'&&commonType==='AP';
  const list=(node,depth)=>{
    const {name,aliasName,productClass,parentPort,onlineStatus,children=[]}=node;
    const points=children.filter(isPoint), online=points.filter((point)=>point.onlineStatus==='ON').length;
    const words=[productClass,parentPort&&'at '+parentPort,onlineStatus==='ON'?'online':'offline',
      points.length&&'access points '+online+'/'+points.length];
    const device={deviceSn:node.deviceSn,deviceType:node.deviceType,swType:node.deviceType,onlineStatus,isVirtualDev:false};
    return [withTick(box(aliasName||name,words.filter(Boolean).join(' · '),depth),device),
      ...children.filter((child)=>!isPoint(child)||child.children?.length).flatMap((child)=>list(child,depth+1))];
  };
  const {code,msg,data}=await ask('GET','/service/api/topology/info/'+group);
  if(code!==0)return [box('The map could not be read',msg,0)];
  if(/topoFind/.test(location.hash)){
    const devices=[], started=Date.now();
    const collect=(node)=>{if(node.deviceSn)devices.push({sn:node.deviceSn});node.children?.forEach(collect)};
    collect(data);
    const say=(type,params)=>tell({command:'sceneConfig',payload:{type,params:{startTime:started,...params}}});
    const button=(textContent,onclick)=>make('button',{textContent,onclick,style:'padding:14px 16px;color:#1F62E0'});
    const end=(hasFindAll)=>()=>{say('devFindConfirm',{});say('devFind',{hasFindAll})};
    return [...list(data,0),button('This is right',end(true)),button('Devices are missing',end(false)),
      button('Look again',()=>{say('devReFind',{findDevList:devices,expectDevList:devices});draw()})];
  }
  const unmanaged=types.includes('FOOL')?(await ask('GET','/service/api/topology/nodes?group_id='+group)).nodeList:[];
  const others=()=>unmanaged.filter(({swType})=>swType==='FOOL').map((node)=>withTick(box(node.name||'Unmanaged switch',
    'at '+node.parentPort,1),{deviceSn:node.nodeSn,deviceType:'FOOL',swType:'FOOL',onlineStatus:'ON',isVirtualDev:true}));
  const check=await ask('GET','/service/api/sceneconfv2/reconf/check?group_id='+group);
  if(check.code!==37010)return [...list(data,0),...others()];
  const unknown=box('A device that the cloud does not know','What is it?',0);
  for(const kind of ['A router','A switch','Something else'])unknown.append(make('button',{textContent:kind,
    style:'margin:0;padding:12px 16px;color:#1F62E0',onclick:()=>ask('POST','/service/api/topology/'+group+'/unknown').then(draw)}));
  return [unknown,...list(data,0)];
}`;
