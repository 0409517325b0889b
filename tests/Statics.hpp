#pragma once

// Brings all static fields that scripts can name back to what they were when the program started. Each test begins so.
void resetStatics();
