const uploadedFiles = new Map<string, { type: string; bytes: Uint8Array<ArrayBuffer> }>();

/** Stores a photo from a data URL, and returns its address. */
export function storePhoto(dataUrl: string): string {
  const [header, content] = dataUrl.split(',');
  const type = /data:([^;]+)/.exec(header)?.[1] ?? 'image/jpeg';
  const name = `${uploadedFiles.size + 1}.${type.split('/')[1]}`;
  uploadedFiles.set(name, { type, bytes: new Uint8Array(Buffer.from(content, 'base64')) });
  return `/uploads/${name}`;
}

/** Drawings for the sample photos, by name. */
const SCENES: Record<string, string> = {
  garbage:
    '<ellipse cx="200" cy="225" rx="130" ry="26" fill="#6b6459"/><path d="M90 225q20-80 70-70q30-50 70-10q60 0 80 80z" fill="#4b5a45"/><circle cx="150" cy="190" r="22" fill="#c9d6df"/><circle cx="235" cy="180" r="26" fill="#2f3b52"/><path d="M190 205l34-18 12 26z" fill="#d9a441"/>',
  drain:
    '<path d="M60 300L170 140h60l110 160z" fill="#39423c"/><path d="M100 290l80-130h40l80 130z" fill="#5a6a4a"/><circle cx="200" cy="230" r="16" fill="#d5dde2"/>',
  light:
    '<path d="M196 60h8v200h-8zM204 62h70v10h-70z" fill="#3c4650"/><path d="M256 72h34l-6 14h-22z" fill="#222"/>',
  water:
    '<path d="M40 190h320v26H40z" fill="#7c8a93"/><path d="M190 216q-30 50 10 60q50-8 10-60z" fill="#6fb3dc"/><ellipse cx="205" cy="282" rx="110" ry="14" fill="#8cc6e8"/>',
  road: '<ellipse cx="200" cy="225" rx="100" ry="34" fill="#3a3835"/><ellipse cx="205" cy="230" rx="70" ry="20" fill="#6c8796"/>',
  dog: '<path d="M120 170q-30-30-24-52l12 4q0 20 24 34h100l18-40q34-14 56 8l22 14-4 14-40 6-14 34v66h-18l-4-52h-86l-8 52h-18l-6-62z" fill="#9a6a3c"/><path d="M250 116l16 30 10-26z" fill="#6d4827"/><circle cx="290" cy="134" r="4" fill="#1f1a17"/>',
  tree: '<path d="M190 150h20v116h-20z" fill="#7a5a3c"/><circle cx="160" cy="120" r="48" fill="#3f7d43"/><circle cx="240" cy="120" r="48" fill="#35703a"/><circle cx="200" cy="82" r="54" fill="#4a8c4d"/><ellipse cx="200" cy="268" rx="60" ry="10" fill="#6b5138"/>',
  park: '<path d="M0 150h400v150H0z" fill="#86a965"/><path d="M170 300l20-150h20l50 150z" fill="#d9c9a3"/><path d="M60 130h12v70H60zM328 130h12v70h-12z" fill="#7a5a3c"/><circle cx="66" cy="110" r="42" fill="#3f7d43"/><circle cx="334" cy="110" r="42" fill="#4a8c4d"/><path d="M262 228h84v10h-84zM270 238h8v22h-8zM330 238h8v22h-8zM262 208h84v8h-84z" fill="#8b4f2f"/>',
  well: '<path d="M120 190h160v70q-80 34-160 0z" fill="#a78f78"/><ellipse cx="200" cy="190" rx="80" ry="24" fill="#c9b49c"/><ellipse cx="200" cy="192" rx="60" ry="16" fill="#2f5a70"/><path d="M128 80h10v112h-10zM262 80h10v112h-10zM120 76h160v10H120z" fill="#6b4a30"/><path d="M199 86h3v80h-3z" fill="#3b3632"/>',
  lake: '<path d="M0 150h400v150H0z" fill="#7fa05f"/><ellipse cx="200" cy="220" rx="180" ry="56" fill="#6fb3dc"/><path d="M90 205h70M220 235h90M170 250h50" stroke="#cfe8f5" stroke-width="5"/>',
  bin: '<path d="M140 130h120l-12 140h-96z" fill="#2f7d4f"/><path d="M130 112h140v18H130zM180 100h40v12h-40z" fill="#24603d"/><path d="M170 150l6 100M200 150v100M230 150l-6 100" stroke="#24603d" stroke-width="6"/>',
  tank: '<path d="M140 150l-14 130h12l14-130zM260 150l14 130h-12l-14-130zM194 150h12v130h-12z" fill="#8b8f94"/><path d="M110 60h180v92q-90 26-180 0z" fill="#c3cbd1"/><path d="M104 60q96-44 192 0z" fill="#9aa5ad"/>',
  canteen:
    '<path d="M80 120h240v150H80z" fill="#e3cfa8"/><path d="M66 84h268l18 40H48z" fill="#b5482f"/><path d="M110 150h120v60H110z" fill="#4a3a2c"/><path d="M100 210h140v12H100z" fill="#8b5a36"/><path d="M260 150h40v120h-40z" fill="#6b4a30"/>',
  street:
    '<path d="M130 300L185 150h30l55 150z" fill="#5b5a57"/><path d="M197 160h6v20h-6zM195 200h10v28h-10zM192 252h16v36h-16z" fill="#f0ead9"/>',
  building:
    '<path d="M110 70h180v190H110z" fill="#b9856a"/><path d="M135 95h40v40h-40zM225 95h40v40h-40zM135 165h40v40h-40zM225 165h40v40h-40z" fill="#3f4d57"/><path d="M95 60h210v14H95z" fill="#7a5543"/>',
  person:
    '<path d="M90 300q10-110 110-110t110 110z" fill="#d97b2b"/><circle cx="200" cy="130" r="56" fill="#8d5b3f"/><path d="M140 118q8-66 60-66t60 66q-60-30-120 0z" fill="#221a17"/>',
};

/** A sample for recorded notes: a WAV file with three tones. */
function createSound(): Uint8Array<ArrayBuffer> {
  const rate = 8000;
  const sound = Buffer.alloc(44 + rate * 1.5, 128);
  sound.write('RIFF\0\0\0\0WAVEfmt ');
  sound.writeUInt32LE(sound.length - 8, 4);
  // The format of the sound: uncompressed, mono, 8 bits a sample.
  [16, 0x10001, rate, rate, 0x80001].forEach((value, i) => sound.writeUInt32LE(value, 16 + i * 4));
  sound.write('data', 36);
  sound.writeUInt32LE(sound.length - 44, 40);
  for (let i = 0; i < rate * 1.5; i++) {
    const pitch = 330 + 110 * Math.floor((i * 2) / rate);
    sound[44 + i] = 128 + 40 * Math.sin((2 * Math.PI * pitch * i) / rate);
  }
  return new Uint8Array(sound);
}

export function findUpload(
  name: string,
): { type: string; bytes: string | Uint8Array<ArrayBuffer> } | undefined {
  if (name === 'note.wav') return { type: 'audio/wav', bytes: createSound() };
  const scene = SCENES[name.replace('.svg', '')];
  if (!scene) return uploadedFiles.get(name);
  const bytes = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 400 300" width="400" height="300">
<path fill="#cfe0ea" d="M0 0h400v150H0z"/><path fill="#a9a49a" d="M0 150h400v150H0z"/>
<path fill="#d8c7a8" d="M0 90h90v60H0zM310 70h90v80h-90z"/>${scene}</svg>`;
  return { type: 'image/svg+xml', bytes };
}
