// Crash files: what the library writes for the developers when the process fails.
#pragma once
#include "platform/types.h"

struct EXCEPTION_POINTERS;

namespace Ky {
// Between the two, every failure of the process leaves a file in the temporary folder.
void KyDrawExceptionInit();
void KyDrawExceptionUnInit();
// The filter of the guard around all message handlers: writes a file and lets the exception go on.
LONG CallHandleExceptionFun(EXCEPTION_POINTERS* exception);
}  // namespace Ky
