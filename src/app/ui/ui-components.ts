import { AreaTableComponent } from '@app/ui/area-table/area-table.component';
import { AttachedFileComponent } from '@app/ui/attached-file/attached-file.component';
import { CardPartComponent } from '@app/ui/card-part/card-part.component';
import { ChartBoxComponent } from '@app/ui/chart-box/chart-box.component';
import { ClockComponent } from '@app/ui/clock/clock.component';
import { DayFiguresComponent } from '@app/ui/day-figures/day-figures.component';
import { DayPickerComponent } from '@app/ui/day-picker/day-picker.component';
import { EmptyStateComponent } from '@app/ui/empty-state/empty-state.component';
import { ChoiceComponent } from '@app/ui/fields/choice.component';
import { FieldComponent } from '@app/ui/fields/field.component';
import { FieldsComponent } from '@app/ui/fields/fields.component';
import { FigureCardsComponent } from '@app/ui/figure-cards/figure-cards.component';
import { FoldComponent } from '@app/ui/fold/fold.component';
import { IonIcon } from '@app/ui/icon';
import { PhotoDirective } from '@app/ui/image-preview/photo.directive';
import { LabelRowsComponent } from '@app/ui/label-rows/label-rows.component';
import { LoadNoteComponent } from '@app/ui/load-state/load-note.component';
import { LoadStateComponent } from '@app/ui/load-state/load-state.component';
import { AreaMapComponent } from '@app/ui/map/area-map.component';
import { CircleComponent } from '@app/ui/map/circle.component';
import { DotComponent } from '@app/ui/map/dot.component';
import { LabelComponent } from '@app/ui/map/label.component';
import { LineComponent } from '@app/ui/map/line.component';
import { PinComponent } from '@app/ui/map/pin.component';
import { PlacePickerComponent } from '@app/ui/map/place-picker.component';
import { PointMapComponent } from '@app/ui/map/point-map.component';
import { MonthCalendarComponent } from '@app/ui/month/month-calendar.component';
import { PageComponent } from '@app/ui/page/page.component';
import { PasswordPairComponent } from '@app/ui/password-pair/password-pair.component';
import { PhotoStripComponent } from '@app/ui/photo-strip/photo-strip.component';
import { IonRatingComponent } from '@app/ui/rating/rating.component';
import {
  SearchSelectComponent,
  SearchSelectManyComponent,
} from '@app/ui/search-select/search-select.component';
import { SegmentsComponent } from '@app/ui/segments/segments.component';
import { SheetComponent } from '@app/ui/sheet/sheet.component';
import { ShowMoreComponent } from '@app/ui/show-more/show-more.component';
import { StatusBadgeComponent } from '@app/ui/status-badge/status-badge.component';
import { TemplateDirective } from '@app/ui/template.directive';
import { TextAreaComponent } from '@app/ui/text-area/text-area.component';
import { TextFieldComponent } from '@app/ui/text-field/text-field.component';
import { CommentBarComponent } from '@app/ui/timeline/comment-bar.component';
import { TimelineComponent } from '@app/ui/timeline/timeline.component';
import { VirtualForDirective } from '@app/ui/virtual-list/virtual-list.component';
import { IonApp } from '@ionic/angular/ion-app';
import { IonBadge } from '@ionic/angular/ion-badge';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonCard } from '@ionic/angular/ion-card';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFab } from '@ionic/angular/ion-fab';
import { IonFabButton } from '@ionic/angular/ion-fab-button';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonInput } from '@ionic/angular/ion-input';
import { IonItem } from '@ionic/angular/ion-item';
import { IonItemDivider } from '@ionic/angular/ion-item-divider';
import { IonItemGroup } from '@ionic/angular/ion-item-group';
import { IonItemOption } from '@ionic/angular/ion-item-option';
import { IonItemOptions } from '@ionic/angular/ion-item-options';
import { IonItemSliding } from '@ionic/angular/ion-item-sliding';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { IonMenu } from '@ionic/angular/ion-menu';
import { IonProgressBar } from '@ionic/angular/ion-progress-bar';
import { IonRadio } from '@ionic/angular/ion-radio';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { IonRouterLink } from '@ionic/angular/ion-router-link';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { IonSplitPane } from '@ionic/angular/ion-split-pane';
import { IonTabBar } from '@ionic/angular/ion-tab-bar';
import { IonTabButton } from '@ionic/angular/ion-tab-button';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';

/** Building blocks for any template: `imports: [UI_COMPONENTS]`. The build drops unused ones. */
export const UI_COMPONENTS = [
  AreaMapComponent,
  AreaTableComponent,
  AttachedFileComponent,
  CardPartComponent,
  ChartBoxComponent,
  ChoiceComponent,
  CircleComponent,
  ClockComponent,
  CommentBarComponent,
  DayFiguresComponent,
  DayPickerComponent,
  DotComponent,
  EmptyStateComponent,
  FieldComponent,
  FieldsComponent,
  FigureCardsComponent,
  FoldComponent,
  IonApp,
  IonBadge,
  IonButton,
  IonButtons,
  IonCard,
  IonCheckbox,
  IonContent,
  IonFab,
  IonFabButton,
  IonFooter,
  IonHeader,
  IonIcon,
  IonInput,
  IonItem,
  IonItemDivider,
  IonItemGroup,
  IonItemOption,
  IonItemOptions,
  IonItemSliding,
  IonLabel,
  IonList,
  IonMenu,
  IonProgressBar,
  IonRadio,
  IonRadioGroup,
  IonRatingComponent,
  IonRouterLink,
  IonRouterOutlet,
  IonSegment,
  IonSegmentButton,
  IonSpinner,
  IonSplitPane,
  IonTabBar,
  IonTabButton,
  IonTitle,
  IonToggle,
  IonToolbar,
  LabelComponent,
  LabelRowsComponent,
  LineComponent,
  LoadNoteComponent,
  LoadStateComponent,
  MonthCalendarComponent,
  PageComponent,
  PasswordPairComponent,
  PhotoDirective,
  PhotoStripComponent,
  PinComponent,
  PlacePickerComponent,
  PointMapComponent,
  SearchSelectComponent,
  SearchSelectManyComponent,
  SegmentsComponent,
  SheetComponent,
  ShowMoreComponent,
  StatusBadgeComponent,
  TemplateDirective,
  TextAreaComponent,
  TextFieldComponent,
  TimelineComponent,
  TranslatePipe,
  VirtualForDirective,
] as const;
