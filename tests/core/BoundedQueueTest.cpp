/*
 * Checks a bounded queue for its exact limit and order, first on one thread and then between a
 * producer and a consumer.
 */
#include "core/threads/BoundedQueue.h"

#include <gtest/gtest.h>

#include <array>
#include <thread>

TEST(BoundedQueue, holdsExactlyItsCapacity) {
    BoundedQueue<int> queue(3);
    // Filling and emptying it four times shows that no place is lost when the positions are used
    // again.
    for (int round = 0; round < 4; ++round) {
        for (int i = 0; i < 3; ++i) EXPECT_TRUE(queue.push(round + i));
        EXPECT_FALSE(queue.push(99));
        EXPECT_EQ(queue.size(), 3u);
        for (int i = 0; i < 3; ++i) EXPECT_EQ(queue.pop(), round + i);
        EXPECT_FALSE(queue.pop());
    }
}

TEST(BoundedQueue, itemsCrossThreadsWholeAndInOrder) {
    constexpr int kItems = 20000;
    using Item = std::array<int, 16>;
    BoundedQueue<Item> queue(257);
    const std::jthread producer([&queue] {
        for (int i = 0; i < kItems; ++i) {
            Item item;
            item.fill(i);
            while (!queue.push(item)) std::this_thread::yield();
        }
    });
    int wrong = 0;
    for (int i = 0; i < kItems; ++i) {
        std::optional<Item> item;
        while (!(item = queue.pop())) std::this_thread::yield();
        // The item holds the same number 16 times, so a first or last element that differs reveals
        // a torn or misplaced item.
        wrong += item->front() != i || item->back() != i;
    }
    EXPECT_EQ(wrong, 0);
}
