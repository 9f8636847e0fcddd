import type { BenchCase } from '../harness';
import { measureInTablePage } from '../support/table-page';

/** 200,000 rows into a CSV file that is ready to be saved. */
const tableExport: BenchCase = () => measureInTablePage('measureExport');

export default tableExport;
