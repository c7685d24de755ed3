import { Tree } from 'antd';
import { type Key, useState } from 'react';
import { DropdownExpandIcon } from '../icons';
import { alertManager } from '../services/alertManager';
import { logger } from '../services/logger';
import { type Volume, VolumeApi, type VolumeFile } from '../services/servers';
import { useLoading } from '../services/useLoaded';
import { fileComparator } from '../services/utils/files';
import { pathIn } from '../store/driveActions';
import { type TextLookup, useText } from '../texts';
import { FilePicture } from '../widgets/FilePicture';
import { ListFaces } from '../widgets/ListFaces';
import { pictureOf } from './pictureOf';

/** A volume, folder or file. Headings that only contain volumes have no `item`. */
export interface DriveTreeNode {
  key: string;
  title: string;
  item?: Volume | VolumeFile;
  volume: string;
  /** "/" for the volume itself. */
  path: string;
  /** Whether it is in the user's own volume. */
  isPrivate?: boolean;
  isLeaf?: boolean;
  selectable?: boolean;
  children?: DriveTreeNode[];
}

interface VolumeTreeProps {
  /** Whether files are shown, too. */
  hasFiles?: boolean;
  /** The ids of entries that aren't shown. */
  hidden?: readonly string[];
  onChoose(node: DriveTreeNode): void;
}

const HEIGHT = 360;
const withChildren = (nodes: DriveTreeNode[], key: string, children?: DriveTreeNode[]): DriveTreeNode[] =>
  nodes.map(node => {
    if (node.key === key) return { ...node, children };
    return node.children ? { ...node, children: withChildren(node.children, key, children) } : node;
  });
const allIn = (nodes: DriveTreeNode[]): DriveTreeNode[] => nodes.flatMap(node => [node, ...allIn(node.children ?? [])]);

/** The user's own volume and the shared disks, as long as none of them is open. */
function treeOf(volumes: readonly Volume[], text: TextLookup) {
  const nodeOf = (volume: Volume, title = volume.name): DriveTreeNode => ({
    ...{ key: volume.id, title, item: volume, volume: volume.id, path: '/', isPrivate: volume.type === 'private' },
  });
  const disks = volumes.filter(({ type }) => type === 'public').sort(fileComparator('lastUpdate', false));
  const own = volumes.filter(({ type }) => type === 'private').map(one => nodeOf(one, text('privateVolume')));
  const holder = (key: string, title: string, children: DriveTreeNode[]) => ({
    ...{ key, title, children, volume: '', path: '', selectable: false },
  });
  const shared = holder(
    'disks',
    text('publicVolume'),
    disks.map(disk => nodeOf(disk)),
  );
  return [holder('drive', text('cloudDrive'), disks.length ? [...own, shared] : own)];
}

/** A tree of the user's volumes. The content of a folder is loaded when it is opened. */
export function VolumeTree({ hasFiles = false, hidden = [], onChoose }: VolumeTreeProps) {
  const text = useText();
  const [nodes, setNodes] = useState<DriveTreeNode[]>([]);
  const [selected, setSelected] = useState<Key[]>([]);
  const [expanded, setExpanded] = useState<Key[]>(['drive', 'disks']);

  const { state, retry } = useLoading(
    async signal => {
      const volumes = await VolumeApi.getVolume();
      if (!signal.aborted) setNodes(treeOf(volumes, text));
    },
    [text],
  );

  const choose = (node: DriveTreeNode) => {
    setSelected([node.key]); // otherwise a second click would remove the selection
    onChoose(node);
  };

  const open = async ({ key, volume, path, isPrivate }: DriveTreeNode) => {
    try {
      const { children = [] } = await VolumeApi.getVolumeFolderOrFile(volume, path);
      const shown = children.filter(({ id, type }) => (hasFiles || type === 'directory') && !hidden.includes(id));
      // Folders come first. Otherwise the server's order is kept.
      shown.sort((a, b) => Number(b.type === 'directory') - Number(a.type === 'directory'));
      const found = shown.map(item => {
        const place = pathIn(path, item.name);
        const isLeaf = item.type === 'regular';
        return { key: volume + place, title: item.name, item, volume, path: place, isPrivate, isLeaf };
      });
      setNodes(nodes => withChildren(nodes, key, found));
    } catch (error) {
      logger.error('a folder can’t be had', error);
      alertManager.alert(text('loadFilesFailed'), 'warning');
      setExpanded(expanded => expanded.filter(one => one !== key));
    }
  };

  return (
    <div
      className="volume-tree"
      style={{ height: HEIGHT }}
      // At a touch of the mouse the tree would forget where the keyboard stands. Its scroll bar is moved by a pressed one.
      onMouseMoveCapture={event => event.buttons || event.stopPropagation()}
    >
      <ListFaces
        state={state}
        isEmpty={!nodes.length}
        emptyText={text('loadFilesFailed')}
        failedText={text('loadFilesFailed')}
        onRetry={retry}
        height={32}
      >
        <Tree<DriveTreeNode>
          blockNode
          switcherIcon={<DropdownExpandIcon width={12} height={12} color="--Ic07" />} // the library's own is read out
          height={HEIGHT}
          treeData={nodes}
          titleRender={({ title, item }) => (
            <span className="volume-tree-node" title={title}>
              <FilePicture kind={item ? pictureOf(item) : 'disk'} />
              {title}
            </span>
          )}
          expandedKeys={expanded}
          onExpand={(keys, { node }) => {
            // An empty folder is asked for again: something may have come into it.
            if (node.children?.length === 0) setNodes(withChildren(nodes, node.key, undefined));
            else setExpanded(keys);
          }}
          loadedKeys={allIn(nodes).flatMap(({ key, children }) => (children ? key : []))}
          loadData={open}
          expandAction="doubleClick"
          selectedKeys={selected}
          onSelect={(_keys, { node }) => choose(node)}
          onActiveChange={key => {
            // Who walks by keys chooses where they stand.
            const node = allIn(nodes).find(one => one.key === key);
            if (node?.item) choose(node);
          }}
        />
      </ListFaces>
    </div>
  );
}
