// Does the steps with Playwright, each until its result is there, and prints their seconds.
import { readFileSync } from "node:fs";
import { createRequire } from "node:module";

const [folder, steps, server] = process.argv.slice(2);
const { chromium } = createRequire(folder + "/")("playwright-core");
const browser = await chromium.launch({ executablePath: "/usr/bin/chromium", args: ["--no-sandbox"] });
const page = await browser.newPage({ viewport: { width: 1280, height: 900 } });
const seconds = [];
const measure = async (work) => {
    const start = performance.now();
    await work();
    seconds.push((performance.now() - start) / 1000);
};

for (const { page: path, steps: list } of JSON.parse(readFileSync(steps))) {
    await measure(() => page.goto(server + path));
    await measure(() => page.goto(server + path));
    for (const [what, where, result] of list) {
        await page.locator(where).first().scrollIntoViewIfNeeded();
        await measure(async () => {
            await page.locator(where).first().click();
            if (what.startsWith("type ")) await page.keyboard.type(what.slice(5));
            await page.waitForFunction(result);
        });
    }
}
await browser.close();
console.log(JSON.stringify(seconds));
