/** The keys of a request that adds or changes a property. */
const PROPERTY_KEYS = `asmnt_nu site_extnt_ct lat lng flr_ct plnth_ara_ct hs_nu adrs_txt asmnt_wrd_id asmnt_wrd_nm
  asmnt_wrd_nu asmnt_blck_id blck_nm blck_nu asmnt_lclty_id lclty_nm lclty_nu asmnt_admn_wrd_id admn_wrd_nm
  admn_wrd_nu asmnt_usg_id asmnt_usg_nm apartmentId apartmentName apartmentUnitNumber isApartmentUnit owners
  attachments`;

/** Keys for adding an asset with two ends along a road, such as a drain. */
const ADD_ROAD_ASSET_KEYS = `rd_id svm_id infra_ctgry_id strtlnd_mrk_txt endlnd_mrk_txt img_url_strt img_url_end
  strtlat strtlng endlat endlng`;
/** Keys for changing such an asset. */
const CHANGE_ROAD_ASSET_KEYS = `strtlnd_mrk_txt endlnd_mrk_txt img_url_txt_intl img_url_txt_fnl estrtlat estrtlng
  eendlat eendlng`;
const REPAIR_KEYS = 'rd_id infra_id infra_ctgry_id cmnt_txt intl_lng_img_url_tx intl_shrt_img_url_tx';

const WATER_TEST_KEYS = 'entityId entityType phValue chlorineValue notes testDate imageUrl ws_dvc_id';

/**
 * The keys that each route accepts in a request's body. Others are refused, so that typing errors are noticed.
 *
 * '…': the app sends back a whole record, so any key is accepted. The keys after the '…' are required.
 */
export const ALLOWED_KEYS: Readonly<Record<string, string>> = {
  'admin/app/addpothole': `rd_id ulb_id svm_id pthle_lngth_ct pthle_wdth_ct pthle_dpth_ct lat lng
    lng_vw_img_txt shrt_vw_img_txt`,
  'admin/app/crtfypthle': 'pthle_id',
  'admin/app/monuments/save/details': 'mnmnt_id rcvd_wt entry_dt',
  'admin/app/Updatepothole': 'pthle_id pthle_lngth_ct pthle_wdth_ct pthle_dpth_ct lat lng',
  'admin/app/user/change-password': 'current_password new_password usr_id',
  'admin/app/user/profile': 'usrnm mble_ph usr_id eml_tx',
  'admin/app/wasteprocessing': `date plnt_id ulb_id wste_typ_id gnrtd_wt prcsd_wt unprcsd_wt prv_unprcsd_wt
    plnt_type_id crnt_gnrtd_wt`,
  'admin/app/wasteprocessing/add-plant': `plnt_nm svm_id ulb_id cpcty_ct lnd_lse_in adrs_tx dstnce_fm_ulm_ct
    tchn_cntct_nm tchn_mble_ph cntct_nm cntct_ph plnt_type_id lat lng dry_wste_in wt_wste_in attachments
    eml_tx dscn_tx`,
  'admin/app/wasteprocessing/update-plant': `plnt_id plnt_nm cpcty_ct lnd_lse_in adrs_tx dstnce_fm_ulm_ct
    tchn_cntct_nm tchn_mble_ph cntct_nm cntct_ph eml_tx dscn_tx lat lng attachments plnt_type_id`,
  'admin/web/e-complaints/ticket/:id': `attachments lvl1_usr_id lvl2_usr_id lvl3_usr_id support_team_id
    wrd_id update_user_id tckt_stts_id support_user_id svm_id tckt_id sprt_usr_id sprt_tm_id cc_cmr_id
    cmnt_tx selectedReason lat lng tckt_srce_nu tckt_type_id tckt_ctgry_id tckt_sb_ctgry_id pstn_id
    tkt_srce_id svm_qdrn_cd ulb_nm addrs_tx`,
  'admin/web/e-complaints/tickets': `attachments ctzn_id ctzn_ph ctzn_nm addr_tx lng_dscn_tx sprt_tm_id
    sprt_usr_id pstn_id sprt_usr_nm tckt_ctgry_id ctzn_in svm_id tckt_sb_ctgry_id tckt_type_id tkt_srce_id
    wrd_id wrd_nu lat lng escln_lvl escln_usr_id`,
  'anmlbrth/add-anml': 'description serial_no gender_id attachments ctched_dt lat lng pstn_id',
  'anmlbrth/updtdgsts': 'dg_id dg_stg_id imge_url_tx description lat lng trtmnt_sts pstn_id',
  'anmlbrth/updtknlimg': 'dg_id dg_stg_id knl_img_url_tx lat lng pstn_id dg_stg_rel_id',
  'assessments/addassessment': PROPERTY_KEYS,
  'assessments/apartments/add': 'aprtmnt_nm adrs_txt dscrptn_txt prprty_typ flrs_ct flts_ct image rd_id',
  'assessments/apartments/link/assessments': 'apartment_id elmnt_id assessments',
  'assessments/apartments/remove-assessment': 'asmnt_id aprtmnt_id',
  'assessments/boundary': 'boundary_coordinates asmnt_id aprtmnt_id boundary_area elmnt_id',
  'assessments/update/:asmnt_id': `asmnt_id ${PROPERTY_KEYS}`,
  'auth2/admin/forgot-password/send-otp': 'username phonenumber captcha captchaID',
  'auth2/admin/forgot-password/validate-otp': 'username password phonenumber otpID otp',
  'auth2/admin/login/moblenum': 'phonenumber',
  'auth2/admin/Position/login': 'position user',
  'auth2/admin/send-username': 'phonenumber captcha captchaID',
  'auth2/admin/update/password': 'password phoneNumber user',
  'auth2/ss/app/otp': 'phonenumber',
  'blckspt/add/blackspot': `slct_svm_id rd_id blck_spt_ctgry_id blck_spt_clsfctn_id lnd_mrk attachments lat
    lng blck_spt_rng pstn_id`,
  'blckspt/blackspot/run/submit': 'blck_spt_id cln_sts attachments imge_ct rmrk_txt lat lng blck_spt_rng',
  'blckspt/blackspot/update/run/images': 'blck_spt_id blck_spt_rn_id attachments',
  'blckspt/update/blackspot': `slct_svm_id blck_spt_id rd_id blck_spt_ctgry_id blck_spt_clsfctn_id lnd_mrk
    attachments lat lng blck_spt_rng rmvdatchmnts lctn_updt_in pstn_id`,
  'CmsnrVst/cmsnr-fld-vst/sbmt-fld-vst': 'id imageUrls comment date location selectctgry pstn_id',
  'CmsnrVst/unavblesbmt': 'frm_dt toDate reason',
  'kavelocanteen/location/forward/stage': 'wrk_ctgr_id lctn_wrk_ctgry_id wrk_sts_id frwd_ts',
  'kavelocanteen/location/submit': `wrk_ctgr_id lctn_wrk_ctgry_id wrk_sts_id imge_url_tx imge2_url_tx
    est_end_dt NWest_end_dt`,
  'kruv/attendnace/granrweekoff': '… date',
  'kruv/attendnace/ungranrweekoff': '… date',
  'kruv/d2d/addHouseWstSeg': 'dt tot_hse_ct cvrd_hse seg_hse',
  'kruv/d2d/svmaddHouseWstSeg': 'svm_id dt tot_hse_ct cvrd_hse seg_hse',
  'public/web/e-request/tickets': `lng_dscn_tx Address wrd_id svm_id prty_id tckt_type_id tckt_ctgry_id
    tkt_srce_id tckt_stts_id ctzn_nm ctzn_ph eRqustCnt trpsAmnt prdctGrpDtls clctn_type_id vrynce_type amnt
    trpsCnt`,
  'rivo/add-bwg': `bwg_nm bwg_typ is_on_site_composting bwg_qty sitePhoto unitPhoto tech_typ currentLocation
    svm_id ulb_id pstn_id`,
  'rivo/add-dustbin': 'currentLocation svm_id ulb_id pstn_id lng_view shrt_view bn_lctn',
  'rivo/add-strm-water-drns': `is_swd_exists lctn_nm msh_nt_fx_in sitePhoto currentLocation svm_id ulb_id
    pstn_id`,
  'rivo/comments/add': 'comment rd_id svm_id',
  'rivo/greenCoverage/add': `rd_id lat lng svm_id ulb_id pstn_id isStartEnd submissionDataArray median
    remarks acknwlgsts_in`,
  'rivo/greenCoverage/trees/update': 'cvrge_id imge_url_tx lat lng',
  'rivo/median/update': 'rd_id svm_id median',
  'rivo/park/addParks': `prk_nm svm_id ulb_id pstn_id location attachments rfrbshmnt_in gym_eqpmnt_in
    ply_eqpmnt_in rmrks developed_or_not area`,
  'rivo/public-well/addPublicWell': `public_wl_nm location depth perimeter src_wtr_usd_as attachments remarks
    svm_id ulb_id pstn_id`,
  'rivo/update-bwg': 'bwg_id bwg_nm is_on_site_composting bwg_qty pstn_id svm_id ulb_id',
  'rivo/update-dstbn-dta': 'dstn_lctn_id lctn_nm bn_rm_frm_lctn pstn_id svm_id ulb_id lng_img shrt_img',
  'rivo/update-strom-water/data/:swd_id': 'msh_nt_fx_in swd_id sitePhoto',
  'rivo/water-body/addWaterBody': `water_body_nm svm_id ulb_id pstn_id location wtr_bdy_jvtn area
    encroachments inlets outlets water_utility attachments remarks`,
  'sachivalayams/aprtmnt/addAprtmnt': 'aprtmnt_nm flrs_ct flts_ct zelt_tag_nu lat lng clstrid svm_id',
  '/sachivalayams/zeltDoorMapping': '… zelt_tag_nu',
  'support/construction/form': 'postdata tckt_id',
  'support/feedback/answers': 'qstns category subcategory rate cmnt_tx',
  'support/grievances/tickets/:id/comment': 'atchmnts cmnt_tx tckt_id lat lng ctzn_in r_in inspct_in',
  'support/ticket/Escalations': 'escltnuser escltnLvl tckt_id',
  'support/upload/image': 'img',
  'ulberp/un-assesed/requests': `lat lng ownr_nm ownr_ph lcltry_nm adrs_tx bldng_flr_ct ctzn_intd_in aprt_in
    ulb_id svm_id opn_nte_tx`,
  // `asmnt_chnge_ky`: id of the property request. `asmnt_id`: number of its assessment.
  '/ulberp/un-assesed/requests/close': 'asmnt_id clse_nte_tx asmnt_chnge_ky',
  'ulberp/under-assesed/requests': `asmnt_id undr_asmnt_rsn_id lat lng ownr_nm ownr_ph lcltry_nm adrs_tx
    bldng_flr_ct ctzn_intd_in aprt_in ulb_id svm_id opn_nte_tx`,
  '/ulberp/under-assesed/requests/close': 'asmnt_id clse_nte_tx asmnt_chnge_ky',
  'water-service/add/watertest': WATER_TEST_KEYS,
  'water-service/addConsumerTerminal': 'houseNumber ws_oht_id lat lng imageUrl terminalId',
  'water-service/addFiltrationPlant': `ws_fltr_plnt_nm ws_fltr_plnt_lat ws_fltr_plnt_lng ws_fltr_plnt_cap
    ws_fltr_plnt_img capacity plnt_id`,
  'water-service/addOverheadTank': 'name ws_fltr_plnt_id lat lng imageUrl capacity tank_id',
  'water-service/delete/watertest': 'id',
  'water-service/update/watertest': `${WATER_TEST_KEYS} id createdAt updatedAt`,
  'wf/add/blckSpts': 'wrd_id svm_id fnce_ctgry_id wrd_nm svm_nm fnce_ctgry_nm fnce_nm lat lng images usr_id',
  'wf/add/new-location/': 'lat lng location_pt loc stgid',
  'wf/run/stage/:id': '… images notes',
  'wf/user/workflow-run': 'wflw_id wflw_nm assrt_usr_id date',
  'wf/user/workflow-run/stage': 'stagDtls wfDtls images comments',
  'wf/workflows/assign/employes': 'data selctdSchdl selctdEmply',
  'wf/workflows/unassign/task': 'data',
  'wf/workflows/update/employes': 'data selctdSchdl selctdEmply',
  'wf/wtp/submit': '… wflw_rn_id wflw_id date',
  'wrkMnt/add/drains': `${ADD_ROAD_ASSET_KEYS} drn_typeslctdid hs_ct isinitOnr drnstrtin priorityin lngth_ct wdth_ct
    hght_ct invrt_lvl_of_pipe`,
  'wrkMnt/add/footpaths': `${ADD_ROAD_ASSET_KEYS} lngth wdth hgt`,
  'wrkMnt/add/Medians': `${ADD_ROAD_ASSET_KEYS} lngth wdth hgt`,
  'wrkMnt/add/plantation': 'lnd_mrk_txt plnt_nu img_url rd_id lat lng svm_id',
  'wrkMnt/add/streetlight': `lnd_mrk_txt strt_lght_nu img_url rd_id lat lng svm_id infra_ctgry_id
    strt_lght_pole strt_lght_typ pstntype_id ccms_id jctn_id strt_lght_watt wrkng_typ is_nw_lght_rqrd`,
  'wrkMnt/add/ugd': `${ADD_ROAD_ASSET_KEYS} drn_typ_id hs_ct isinitOnr drnstrtin perUGinin dia_of_pipe mn_hls_dpth
    mn_hls_ct invrt_lvl_of_pipe`,
  'wrkMnt/approve/road': 'rd_id',
  'wrkMnt/dashboard/addgte': '… newgte',
  'wrkMnt/dashboard/mpasmnt': 'slctdasmnt gt_id rd_id rd_nm svm_nm',
  'wrkMnt/dashboard/rmvgte': '…',
  'wrkMnt/dashboard/rmvunmpasmntgte': 'asmnt_id gt_id rd_id rd_nm svm_nm',
  'wrkMnt/delete/drains': 'drn_id',
  'wrkMnt/delete/footpaths': 'ftpth_id',
  'wrkMnt/delete/medians': 'mdn_id',
  'wrkMnt/delete/plantation': 'plnt_id',
  'wrkMnt/delete/streetlight': 'rd_strt_lght_id',
  'wrkMnt/delete/ugd': 'drn_id',
  'wrkMnt/resubmit/pothole': 'rd_id pthle_id',
  'wrkMnt/streetlight/addCapitalwork': 'details drnstrtid lngslpid prty_inid per_of_UG_rdid',
  'wrkMnt/strtlght/updtimg': `intllngimg intlshrtimg fnllngimg fnlshrtimg lnglat lnglng shrtlat shrtlng
    infrrprwrkid item`,
  'wrkMnt/tckt': `wrkid wrksts intllngimg intlshrtimg intlimg fnllngimg fnlshrtimg kyintllng kyintlshrt
    kyfnllng kyfnlshrt`,
  'wrkMnt/update/drains': `${CHANGE_ROAD_ASSET_KEYS} drn_id e_hsct e_drn_typeslctdid e_lngth_ct e_wdth_ct e_hght_ct
    e_isinitOnr e_priorityin e_drnstrtin`,
  'wrkMnt/update/footpaths': `${CHANGE_ROAD_ASSET_KEYS} ftpth_id e_lngth_ct e_wdth_ct e_hght_ct`,
  'wrkMnt/update/medians': `${CHANGE_ROAD_ASSET_KEYS} mdn_id e_lngth_ct e_wdth_ct e_hght_ct`,
  'wrkMnt/update/plantation': 'plnt_id lat lng lnd_mrk_txt plnt_nu img_url_txt',
  'wrkmnt/update/rdslstasmnt': 'asmnt road code',
  'wrkMnt/update/streetlight': `rd_strt_lght_id lat lng lnd_mrk_txt strt_lght_nu img_url_txt strt_lght_typ
    pstntype_id ccms_id jctn_id strt_lght_watt wrkng_typ`,
  'wrkMnt/update/ugd': `${CHANGE_ROAD_ASSET_KEYS} drn_id e_hsct e_mn_hls_ct e_mn_hls_dpth e_dia_of_pipe
    e_invrt_lvl_of_pipe e_isinitOnr e_drnstrtin e_perUGinin`,
  'wrkMnt/Updatepothole': `pthle_id intl_lng_img_url_tx intl_shrt_img_url_tx fnl_img_url_tx
    fnl_lng_img_url_tx fnl_shrt_img_url_tx`,
  'wrkMnt/work/add/cmnt': 'wrk_id cmnt_txt atcht_url_tx',
  'wrkMnt/work/drains': `${REPAIR_KEYS} drn_typ drn_hse_ct hght_ct wdth_ct lngth_ct isinitOnr drnstrtin
    priorityin`,
  'wrkMnt/work/footpaths': `${REPAIR_KEYS} fnl_lng_img_url_tx fnl_shrt_img_url_tx`,
  'wrkMnt/work/medians': `${REPAIR_KEYS} fnl_lng_img_url_tx fnl_shrt_img_url_tx`,
  'wrkMnt/work/plantation': `${REPAIR_KEYS} svm_id`,
  'wrkMnt/work/streetlight': REPAIR_KEYS,
  'wrkMnt/work/ugd': `${REPAIR_KEYS} drn_typ drn_hse_ct mn_hls_ct mn_hls_dpth dia_of_pipe invrt_lvl_of_pipe
    isinitOnr drnstrtin perUGinin`,
  '/zelt/mapDoorsToApartments': 'aprtmnt_id doors',
};
