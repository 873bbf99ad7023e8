/*
 * Lets four dots stand for any number of pages: the outer ones for the first and last page, the
 * inner ones for the two halves between.
 */
#include "hud/friends/FourDots.h"

#include "framework/widgets/Pager.h"

int dotOfPage(int page, int pagesCount) {
    // Tested first, so a single page lights dot 1 and not dot 4.
    if (page == 1)
        return 1;
    if (page == pagesCount)
        return 4;
    // Of 10 pages, 2 to 4 light dot 2 and 5 to 9 light dot 3.
    return page * 2 < pagesCount ? 2 : 3;
}

Listener setFourDots(Pager& pager, Container& dots) {
    pager.dotsCounterFunction = dotOfPage;
    pager.setDots(std::static_pointer_cast<Container>(dots.shared_from_this()), "IconPageBeigeActive",
                  "IconPageBeigeInactive");
    // The function refers to the pager, which must therefore outlive the returned listener.
    return pager.on(Pager::DOT_CLICKED, [&pager](int dot) {
        const int pages = pager.container().pagesCount(), step = pages / 4;
        // With 10 pages the step is 10 / 4 = 2, so the dots lead to pages 1, 3, 8 and 10.
        const int targets[] = {1, 1 + step, pages - step, pages};
        pager.container().changePage(targets[std::clamp(dot, 1, 4) - 1], true);
    });
}
