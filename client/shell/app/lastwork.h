// Work that outlives its screen, but not the program. Its own .cpp file offers it:
//   static const LastWork kOffer([] { ... });
#pragma once
#include <vector>

struct LastWork {
    explicit LastWork(void (*finish)()) { All().push_back(finish); }  ///< may ask the user
    static void FinishAll() {
        for (const auto finish : All()) finish();
    }

private:
    static std::vector<void (*)()>& All() {
        static std::vector<void (*)()> all;
        return all;
    }
};
