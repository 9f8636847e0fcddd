import type { Vector3 } from '#common/records/geometry';
import { FloatCalc } from '../calc/float.calc';
import { XYZDataCalc } from '../calc/xyz-data.calc';
import { XYZCalc } from '../calc/xyz.calc';
import { SampleConfig } from '../config/sample.config';
import { ArrayUtil } from '../foundation/array.util';
import { DataTypeEnum, ErrorEnum } from '../foundation/enums';
import type { XYZ } from '../foundation/types';
import { ImportService } from '../sectors/import.service';
import { SectorFindService } from '../sectors/sector-find.service';
import { SectorImportService } from '../sectors/sector-import.service';

/** One entry for each sampled sector: its mean, the mean distance of its samples from that, and its time. */
export interface AccSamples {
  staticAcc: XYZ;
  vedba: Float32Array;
  time: Float64Array;
}

/** The first and the last sample of the magnetic sector at each time; zeros where there is no usable pair. */
export interface MagSamples {
  startMag: XYZ;
  endMag: XYZ;
}

export type SampleWindow = AccSamples & MagSamples;

/** Reads the thin samples of the current calibration's recordings from which the sensor offsets are fitted. */
export class SampleImportService {
  static do(startTime: number, endTime: number): SampleWindow {
    const acc = SampleImportService.acc(startTime, endTime);
    return { ...acc, ...SampleImportService.mag(acc.time) };
  }

  static acc(startTime: number, endTime: number, amount = SampleConfig.amount): AccSamples {
    ImportService.open(DataTypeEnum.ACC);
    return ImportService.closeAfter(() => {
      const start = SectorFindService.index(startTime);
      const end = SectorFindService.index(endTime);
      const step = Math.max(1, Math.round((end - start) / amount));
      const means: Vector3[] = [];
      const vedba: number[] = [];
      const time: number[] = [];
      for (let index = start; index < end; index += step) {
        const { sector } = SectorFindService.byIndex(index);
        if (!sector) break;
        const mean = XYZDataCalc.average(sector.data);
        means.push(mean);
        vedba.push(FloatCalc.average(XYZDataCalc.vedba(sector.data, mean)));
        time.push(sector.time);
      }
      if (means.length === 0) throw ErrorEnum.NO_IMPORT_DATA;
      return { staticAcc: ArrayUtil.fromXYZ(means), vedba: Float32Array.from(vedba), time: Float64Array.from(time) };
    });
  }

  static mag(times: ArrayLike<number>): MagSamples {
    ImportService.open(DataTypeEnum.MAG);
    return ImportService.closeAfter(() => {
      const startMag = ArrayUtil.XYZ(times.length);
      const endMag = ArrayUtil.XYZ(times.length);
      for (let i = 0; i < times.length; i++) {
        const pair = SectorImportService.magSample(SectorFindService.index(times[i]));
        if (pair.length < 2 || pair.some((sample) => XYZCalc.magnitude(sample) > SampleConfig.mag.maxMagnitude))
          continue;
        XYZDataCalc.setAt(startMag, i, pair[0]);
        XYZDataCalc.setAt(endMag, i, pair[1]);
      }
      return { startMag, endMag };
    });
  }
}
