import { Injectable, inject } from '@angular/core';
import { environment } from '@environment';
import { Ask, ReadOptions } from './ask';
import { Bare } from './http.service';
import { route } from './route';

type Id = number | string;

/** Where the scans are kept: a server of its own. */
const SCANS = `${environment.collection}/apiv1`;
/** The micro-pocket whose gates are scanned. */
const MICRO_POCKET = 30000;

/** One gate in a month, "01" to "12". */
export interface GateMonth {
  dt: string;
  gte_id: Id;
}

/**
 * The collection system: gates with their tags in the micro-pockets of a town, and what scans, tracks and
 * weighs. What is read comes as the whole reply, undefined when there is none; a change tells how it ended.
 */
@Injectable({ providedIn: 'root' })
export class DUVKApiService {
  private readonly ask = inject(Ask);

  getRfids = (mcrpt_id: Id) => this.ask.reply(route`ops/gatesByMpId/${mcrpt_id}`);
  getHouseNos = (mcrpt_id: Id) => this.ask.reply(route`ops/gatesByMpId/${mcrpt_id}`);
  getTagInfo = (tgno: Id, scn_typ: Id) => this.ask.reply(route`ops/tagGateInfo/${scn_typ}/${tgno}`);
  getGateTypes = () => this.ask.reply('ops/gateTypes');
  getGateBusTypes = () => this.ask.reply('ops/gateBusinessTypes');
  getStrtsbyMp = (mp_id: Id) => this.ask.reply(route`ops/strtsByMp/${mp_id}`);
  getMicropockets = (ulb_id: Id) => this.ask.reply(route`ops/mpByUlb/${ulb_id}`);
  getUsrWorkSts = (usr_id: Id) => this.ask.reply(route`ops/empWrkngSts/${usr_id}`);
  getScanners = (ulb_id: Id) => this.ask.reply(route`ops/scanners/${ulb_id}`);
  getEmployeeStsData = (data: object) => this.read('duvk/gates/fixation/status', data);
  getScannerData = (scnr_id: Id) => this.ask.reply(route`ops/monitor/scanner/${scnr_id}`);
  getTrackers = (ulb_id: Id) => this.ask.reply(route`ops/trackers/${ulb_id}`);
  getTrackerData = (scnr_id: Id) => this.ask.reply(route`ops/monitor/tracker/${scnr_id}`);
  getWghMchns = (ulb_id: Id) => this.ask.reply(route`ops/weghingScales/${ulb_id}`);
  getWghMchnData = (scnr_id: Id) => this.ask.reply(route`ops/monitor/weghingScales/${scnr_id}`);
  getTestingTags = (data: object) => this.read('ops/monitor/testingTags', data);
  updateGateMp = (data: object) => this.change('ops/updateGateMp', data);
  asgnTagGate = (data: object) => this.change('ops/assignTagToGate', data);
  addTagGate = (data: object) => this.change('ops/addNewGateAndTag', data);
  updateTagGate = (data: object) => this.change('ops/updateGateInfo', data);
  unasgnTagGate = (data: object) => this.change('ops/unAssignTagToGate', data);
  getDashboardData = (data: object) => this.read(`${SCANS}/ops/dashboard/coveragev2`, data);
  updateTag = (data: object) => this.change('ops/updateTag', data);
  addNewRfidTag = (data: object) => this.change('ops/addNewTag', data);
  markIncorrectTag = (data: object) => this.change('ops/markIncorrectTag', data);
  markTestingTag = (data: object) => this.change('ops/markTestingTag', data);
  unmarkTestingTag = (data: object) => this.change('ops/unmarkTestingTag', data);
  getMpDashboardData = <T>({ date }: { date: string }) =>
    this.read<T>(`${SCANS}/mpDashboard/scan/streetWiseGatesScans`, {
      from_dt: date,
      to_dt: date,
      mp_id: MICRO_POCKET,
    });
  getMpMonthlyScan = <T>({ dt, gte_id }: GateMonth, options?: ReadOptions) =>
    this.read<T>(`${SCANS}/mcrpktGtsMnthlyScndNtscndDtls`, { dt, gte_id }, options);
  getVmuHistory = (vmu_imei: Id) => this.ask.reply(route`ops/check/vmudata/${vmu_imei}`);

  private read<T>(rte: string, data: object, options?: ReadOptions) {
    return this.ask.reply<T>(rte, { ...options, post: new Bare(data) });
  }

  private change(rte: string, data: object) {
    return this.ask.send(rte, new Bare(data));
  }
}
