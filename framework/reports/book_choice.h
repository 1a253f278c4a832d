#pragma once

// Which book the thread's next report form gets.
inline thread_local bool ThreadUsesClassicBook = true;
