#include "inc/KernelData.h"

KernelData* KernelData::Instance() {
    static KernelData data;
    return &data;
}
