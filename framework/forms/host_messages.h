#pragma once

// What a module and the desktop that loaded it tell each other. Objects travel as handles. The desktop's window is
// the session's MainFormHandle; a module is reached by the handle of its data module.
namespace HostMessage {
enum : int {
    ReportLibrary = 1025,  // to the host: the handle of its report library, below 32 for none
    RunProgram = 1029,     // to the module: the window of that program
    HostKeys = 1031,       // to the host: 0 for Ctrl+Alt+M, 2 with the digit for Alt and a digit
    SpecialLookup = 1032,  // to the module: a look-up by the code of its digit, for the form in LParam
    AfterModal = 1076,     // to the main form: a dialog ended above the same form
    TaskButton = 1080,  // to the main form: a form was created; with its handle when the host's program manager runs it
    ProgramCommand = 1109,      // to the module: 1, and the program whose window menu asked
    CompanyChanged = 1127,      // to the module: the company was changed, open the program again
    ChangeCompany = 1129,       // to the host: an employee of another company was chosen
    NavigatorState = 3007,      // to the host: button and whether it is enabled
    ActiveModule = 3008,        // to the host: module number and its data module
    NavigatorClick = 3009,      // to the module: the button
    ActiveForm = 3010,          // to the host: module number and form
    Notification = 3013,        // to the host: 1 and a notification, which it reads before it answers
    RecordForPlugins = 3015,    // to the host: the record as JSON, in the string list in LParam
    WindowMeasure = 3016,       // to the host: which HostMeasure; the answer is the value
    CtrlShiftHeld = 3019,       // to the host
    PeriodChanged = 3020,       // to the host: the company or its period is another one
    ModalState = 3022,          // to the host: 0 when a dialog begins, 1 when it ends
    DesktopForm = 3023,         // to the host: the answer is its desktop
    TileWindows = 3025,         // to the host: 1 side by side, 0 one above the other
    DesktopEvent = 3101,        // to the host: the form and what happened to it
    HostShortCut = 3103,        // to the host: 0 for F4, 1 for Ctrl+Left
    Search = 3104,              // to the host: 1 with Alt
    ScheduledTask = 3107,       // to the host: the form and its task; 1 closes the form
    MasterFieldsChanged = 3114  // to the host: the form
};
}

// What forms are sent.
namespace FormMessage {
enum : int {
    Focus = 1028,          // the control in WParam shall have it
    Record = 1030,         // a TZelDS
    WindowMenu = 1036,     // it gets its commands
    MirrorsItself = 1075,  // an answer other than 0: the form sees to right-to-left writing itself
    Clipboard = 1117,      // a ClipboardCommand
    CallLater = 1480,
    Reference = 2535,  // the answer is its handle
    AfterShow = 3014,
};
}

enum HostMeasure { HostHeight = 0, HostWidth = 1, HostWindowState = 2, HostTopOffset = 3 };
enum FormDesktopEvent { FormShown = 1, FormActivated = 2, FormClosed = 3, FormMinimized = 4 };
