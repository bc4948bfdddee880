import { mayWrite, networkOf } from '../cloudWorld';
import { route } from '../routes';

// The page that shows how a network hangs together. It asks the cloud with the login in its own address.

route('POST', '/service/api/topology/:groupId/unknown', (ask) => {
  const network = mayWrite(ask, networkOf(ask, ask.params.groupId));
  delete network.documents.unknownDevice;
  return {};
});

/** Runs in the page, after `make`. Gives the map's title and what stands on it. */
export const readMap = `async()=>{
  const fields=new URLSearchParams(location.hash.split('?')[1]), group=fields.get('groupId');
  const ask=async(method,route)=>(await fetch('/cloud/cx/proxy/nimbo/key/'+fields.get('accessKey'),{method:'POST',
    headers:{'content-type':'application/json'},body:JSON.stringify({method,route,data:{}})})).json();
  const box=(name,text,depth)=>{
    const card=make('section',{style:'box-sizing:border-box;margin-left:'+depth*16+'px;width:calc(100% - '+depth*16+'px)'});
    card.append(make('b',{textContent:name}),make('p',{textContent:text}));
    return card;
  };
  const isPoint=({commonType})=>fields.get('excludeap')==='true'&&commonType==='AP';
  const list=(node,depth)=>{
    const {name,aliasName,productClass,parentPort,onlineStatus,children=[]}=node;
    const points=children.filter(isPoint), online=points.filter((point)=>point.onlineStatus==='ON').length;
    const words=[productClass,parentPort&&'at '+parentPort,onlineStatus==='ON'?'online':'offline',
      points.length&&'access points '+online+'/'+points.length];
    return [box(aliasName||name,words.filter(Boolean).join(' · '),depth),
      ...children.filter((child)=>!isPoint(child)||child.children?.length).flatMap((child)=>list(child,depth+1))];
  };
  const {code,msg,data}=await ask('GET','/service/api/topology/info/'+group);
  if(code!==0)return [box('The map could not be read',msg,0)];
  const check=await ask('GET','/service/api/sceneconfv2/reconf/check?group_id='+group);
  if(check.code!==37010)return list(data,0);
  const unknown=box('A device that the cloud does not know','What is it?',0);
  for(const kind of ['A router','A switch','Something else'])unknown.append(make('button',{textContent:kind,
    style:'margin:0;padding:12px 16px;color:#1F62E0',onclick:()=>ask('POST','/service/api/topology/'+group+'/unknown').then(draw)}));
  return [unknown,...list(data,0)];
}`;
