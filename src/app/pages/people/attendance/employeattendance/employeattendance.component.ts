import { Component, computed, inject } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import calendarOutline from '@icons/calendar-outline.svg';
import camera from '@icons/camera.svg';
import trash from '@icons/trash.svg';
import { Api } from '@app/providers/api-service/api';
import { Messages } from '@app/providers/messages';
import { route } from '@app/providers/api-service/route';
import { Loadable } from '@app/providers/loadable';
import { openedRecord } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { currentDay } from '@app/ui/shown-day';
import { formatDate } from '@app/providers/days';
import { Mark } from '@app/ui/month/marked-days.component';
import { CheckInPhotos, EmployeeAttendanceSummary } from '../attendance.records';
import { ATTENDED_MARK } from '../month-days';

addIcons({ calendarOutline, camera, trash });

const LEAVE_MARK: Mark = { label: 'Leave', symbol: 'L', tone: 'warning' };

const PHOTO_TILES: { name: string; key: keyof CheckInPhotos }[] = [
  { name: 'Check In', key: 'chk_in_img_url_tx' },
  { name: 'Check Out', key: 'chk_out_img_url_tx' },
];

/**
 * Shows an employee's attendance, and the photos from today's check-in and check-out. Users can't take photos here:
 * the app doesn't know the places of work, and would accept a photo from home.
 */
@Component({
  selector: 'app-employeattendance',
  imports: [UI_COMPONENTS],
  templateUrl: './employeattendance.component.html',
  styleUrl: './employeattendance.component.css',
})
export default class EmployeattendanceComponent {
  private readonly api = inject(Api);
  private readonly messages = inject(Messages);
  private readonly openedRecord = openedRecord<{ frmr_dtls?: { emple_id: number } }>();

  private readonly day = currentDay();
  protected readonly today = computed(() => formatDate(this.day()));
  protected readonly tiles = PHOTO_TILES;

  protected readonly attendance = new Loadable<EmployeeAttendanceSummary>({});
  protected readonly photos = computed(() => this.attendance.value().today ?? {});
  protected readonly marks = computed(() => {
    const { atndnce, leaves } = this.attendance.value();
    const markDays = (days: string[] | null | undefined, mark: Mark) =>
      (days ?? []).map((day) => [formatDate(day, 'server'), mark]);
    return Object.fromEntries([
      ...markDays(atndnce, ATTENDED_MARK),
      ...markDays(leaves, LEAVE_MARK),
    ]) as Record<string, Mark>;
  });
  protected readonly legend = computed(() =>
    Object.keys(this.marks()).length ? [ATTENDED_MARK, LEAVE_MARK] : [],
  );

  protected load() {
    const id = this.openedRecord()?.frmr_dtls?.emple_id;
    if (!id) return;
    this.api.load(this.attendance, route`admin/app/employee/daily-attendance/${id}`, {
      failed: 'The attendance could not be loaded.',
    });
  }

  protected takePhoto() {
    return this.messages.showAlert('Out of location', 'You can chekin only your designated locations ');
  }

  /** Removes a photo from the screen, but not from the server. */
  protected remove(key: keyof CheckInPhotos) {
    this.attendance.value.update((all) => ({ ...all, today: { ...all.today, [key]: null } }));
  }

  protected save() {
    return this.messages.showAlert('Form Alert!', 'Please upload image.');
  }
}
