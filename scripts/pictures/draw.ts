/**
 * Draws all pictures and icons of the app: npm run pictures. With names it draws only those: npm run pictures Welcome
 */
import {mkdirSync, writeFileSync} from 'node:fs';
import path from 'node:path';

import {chromium} from '@playwright/test';
import {PNG} from 'pngjs';

import {findChromium} from '../lib/chromium.mjs';
import {gif} from './gif';
import {loaders} from './loaders';
import {icons, logos} from './logo';
import {rhythms} from './rhythms';
import {svg, type Picture} from './svg';
import {symbols} from './symbols';
import {welcome} from './welcome';

const ASSETS = path.join(__dirname, '../../src/assets');
const wanted = process.argv.slice(2);
/**
 * Matches any part of the path below the assets, case included: `Welcome` picks the five
 * images/Welcome files, `icons/` the whole icons folder.
 */
const isWanted = (file: string) => !wanted.length || wanted.some((name) => file.includes(name));

async function main() {
  const browser = await chromium.launch({executablePath: findChromium()});
  const page = await browser.newPage();

  // Renders on the one shared page, so a call must be finished before the next begins. The
  // viewport gets the drawing's size in pixels, because the screenshot shows just the viewport:
  // 256 points at a scale of 0.1875 make 48 pixels.
  async function pixels(drawing: Picture): Promise<PNG> {
    const width = Math.round(drawing.width * drawing.scale);
    const height = Math.round(drawing.height * drawing.scale);
    await page.setViewportSize({width, height});
    // Without this style the body's margin would push the drawing down and to the right, and its
    // far edges would be cut off.
    await page.setContent(`<style>body{margin:0}svg{display:block}</style>${svg(drawing)}`);
    return PNG.sync.read(await page.screenshot({omitBackground: true}));
  }

  const write = (file: string, data: Uint8Array) => {
    writeFileSync(path.join(ASSETS, file), data);
    console.log(`${(data.length / 1024).toFixed(1).padStart(7)} KB  ${file}`);
  };

  mkdirSync(path.join(ASSETS, 'images'), {recursive: true});
  mkdirSync(path.join(ASSETS, 'icons'), {recursive: true});

  // If two groups use the same file name, the later group replaces the earlier one.
  for (const [file, drawing] of Object.entries({...logos, ...icons, ...symbols, ...rhythms, ...welcome})) {
    if (!isWanted(file)) continue;
    // PNG colour type 2 has no alpha channel, type 6 has one.
    const colorType = drawing.opaque ? 2 : 6;
    write(
      file,
      PNG.sync.write(await pixels(drawing), {colorType, deflateLevel: 9, deflateStrategy: 0, filterType: 0}),
    );
  }
  for (const [file, {frames, hundredths}] of Object.entries(loaders)) {
    if (!isWanted(file)) continue;
    const drawn = [];
    for (const frame of frames) drawn.push(await pixels(frame));
    write(file, gif(drawn, hundredths));
  }
  await browser.close();
}

void main();
