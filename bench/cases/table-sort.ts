import type { BenchCase } from '../harness';
import { measureInTablePage } from '../support/table-page';

/** 50,000 rows by a text column, from the click on its header until the rows are laid out. */
const tableSort: BenchCase = () => measureInTablePage('measureSort');

export default tableSort;
