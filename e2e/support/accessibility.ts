import { AxeBuilder } from '@axe-core/playwright';
import type { Page } from '@playwright/test';

/** Ends every animation at once, those of notices that come during the analysis too. */
const atOnce = `*, ::before, ::after {
  animation-delay: 0s !important;
  animation-duration: 0s !important;
  transition: none !important;
}`;

/** The serious and critical findings on the page as it stands, each as its rule and first element. */
export async function accessibilityFindings(page: Page): Promise<string[]> {
  // Colours that are still fading in would be judged as they are.
  const style = await page.addStyleTag({ content: atOnce });
  // The other mode needs a blank tab, which an application window cannot open.
  const { violations } = await new AxeBuilder({ page }).setLegacyMode().analyze();
  await style.evaluate((element) => element.parentNode?.removeChild(element));
  return violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .map(({ id, nodes }) => `${id}: ${nodes[0]?.html}`);
}
