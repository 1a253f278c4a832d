#pragma once

// Messages between a module and the desktop that loaded it. Objects are sent as handles. The desktop's window is the
// session's MainFormHandle. Messages to a module go to its data module.
namespace HostMessage {
enum : int {
    ReportLibrary = 1025,  // to the host: asks for the handle of its report library; below 32 means none
    RunProgram = 1029,     // to the module: opens the window of a program
    HostKeys = 1031,       // to the host: 0 for Ctrl+Alt+M; 2 and the digit for Alt with a digit
    SpecialLookup = 1032,  // to the module: opens the look-up of the digit in WParam, for the form in LParam
    AfterModal = 1076,     // to the main form: a dialog has ended, and the same form is active as before
    TaskButton = 1080,  // to the main form: a form was created; with its handle when the host's program manager runs it
    ProgramCommand = 1109,      // to the module: 1 and the program whose window menu sent this
    CompanyChanged = 1127,      // to the module: the company was changed, so the program must be opened again
    ChangeCompany = 1129,       // to the host: the user chose an employee of another company
    NavigatorState = 3007,      // to the host: a button's number and whether it is enabled
    ActiveModule = 3008,        // to the host: module number and its data module
    NavigatorClick = 3009,      // to the module: the pressed button
    ActiveForm = 3010,          // to the host: the module's number and the active form
    Notification = 3013,        // to the host: 1 and a notification, which it reads before it answers
    RecordForPlugins = 3015,    // to the host: the record as JSON, in the string list in LParam
    WindowMeasure = 3016,       // to the host: asks for the HostMeasure in WParam
    CtrlShiftHeld = 3019,       // to the host: a key was pressed with Ctrl and Shift
    PeriodChanged = 3020,       // to the host: the company or its period has changed
    ModalState = 3022,          // to the host: 0 when a dialog begins, 1 when it ends
    DesktopForm = 3023,         // to the host: asks for its desktop form
    TileWindows = 3025,         // to the host: 1 puts the windows side by side, 0 one above the other
    DesktopEvent = 3101,        // to the host: the form and its FormDesktopEvent
    HostShortCut = 3103,        // to the host: 0 for F4, 1 for Ctrl+Left
    Search = 3104,              // to the host: opens the search; 1 if Alt was held
    ScheduledTask = 3107,       // to the host: the form and its task; the answer 1 closes the form
    MasterFieldsChanged = 3114  // to the host: the form whose key fields have changed
};
}

// Messages to forms.
namespace FormMessage {
enum : int {
    Focus = 1028,          // gives the focus to the control in WParam
    Record = 1030,         // a record operation: a TZelDS
    WindowMenu = 1036,     // adds the suite's commands to the window menu
    MirrorsItself = 1075,  // an answer other than 0: the form handles right-to-left writing itself
    Clipboard = 1117,      // a ClipboardCommand
    CallLater = 1480,
    Reference = 2535,  // the answer is the form's handle
    AfterShow = 3014,
};
}

enum HostMeasure { HostHeight = 0, HostWidth = 1, HostWindowState = 2, HostTopOffset = 3 };
enum FormDesktopEvent { FormShown = 1, FormActivated = 2, FormClosed = 3, FormMinimized = 4 };
