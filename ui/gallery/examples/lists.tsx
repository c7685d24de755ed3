import { Button } from 'antd';
import { useState } from 'react';
import { FilePicture } from '../../widgets/FilePicture';
import { GuardedPart } from '../../widgets/Guarded';
import { ListFaces } from '../../widgets/ListFaces';
import { PopModal } from '../../widgets/PopModal';

const box = { width: 280, height: 360, border: '1px solid var(--line)' };

export const ListsFourFaces = () => (
  <div className="row">
    {(['start', 'success', 'error'] as const).map(state => (
      <div key={state} style={box}>
        <ListFaces
          state={state}
          isEmpty
          emptyText="还没有收藏，在消息上点右键即可收藏。"
          emptyPicture="favorites"
          emptyAction={{ text: '去聊天', run: () => {} }}
          onRetry={() => {}}
        >
          {null}
        </ListFaces>
      </div>
    ))}
    <div style={box}>
      <ListFaces state="start" isEmpty height={40} hasPicture={false} emptyText="">
        {null}
      </ListFaces>
    </div>
  </div>
);

function Broken(): never {
  throw new Error('an example of what can’t be drawn');
}
export const WhatCantBeDrawn = () => (
  <div className="row">
    <div style={{ ...box, height: 160 }}>
      <GuardedPart>
        <Broken />
      </GuardedPart>
    </div>
  </div>
);

const kinds = 'Word Excel ppt PDF txt html js Photos Audios Videos ZIP RAR exe psd unknown folder disk'.split(' ');
export const FilePictures = () => (
  <div className="row">
    {[24, 44].map(size => (
      <div key={size} className="row">
        {kinds.map(kind => (
          <div key={kind} title={kind} style={{ width: size, height: size }}>
            <FilePicture kind={kind} />
          </div>
        ))}
      </div>
    ))}
  </div>
);

export function PopModals() {
  const [isOpen, setOpen] = useState(false);
  return (
    <div style={{ position: 'relative' }}>
      <Button onClick={() => setOpen(!isOpen)}>pop-up</Button>
      <PopModal isOpen={isOpen} modalClose={() => setOpen(false)}>
        <div className="example">It closes by a click outside and by Escape.</div>
      </PopModal>
    </div>
  );
}
