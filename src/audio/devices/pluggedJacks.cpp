/*
 * Lists the controls of the card, then reads the ones that are named as jacks and returns the
 * names of those that are on.
 */
#include <fcntl.h>
#include <sound/asound.h>
#include <sys/ioctl.h>
#include <unistd.h>

#include "audio/devices/soundCards.h"

/// The kernel is asked itself: ALSA's library may wait for a sound server that hangs.
std::vector<std::string> pluggedJacks(int card) {
    const int control = open(("/dev/snd/controlC" + std::to_string(card)).c_str(),
                             O_RDONLY | O_NONBLOCK | O_CLOEXEC);
    if (control < 0) return {};
    // With no space offered, the first call gives only the count, which sizes the buffer for the
    // second.
    snd_ctl_elem_list list{};
    ioctl(control, SNDRV_CTL_IOCTL_ELEM_LIST, &list);
    std::vector<snd_ctl_elem_id> elements(list.count);
    list.space = list.count;
    list.pids = elements.data();
    ioctl(control, SNDRV_CTL_IOCTL_ELEM_LIST, &list);
    // Controls can go between the two calls: entries that weren't filled are cut off.
    elements.resize(list.used);
    std::vector<std::string> plugged;
    for (const snd_ctl_elem_id& one : elements) {
        const std::string name = reinterpret_cast<const char*>(one.name);
        if (one.iface != SNDRV_CTL_ELEM_IFACE_CARD || !name.ends_with(" Jack")) continue;
        snd_ctl_elem_value state{};
        state.id = one;
        const bool isRead = ioctl(control, SNDRV_CTL_IOCTL_ELEM_READ, &state) == 0;
        if (isRead && state.value.integer.value[0] != 0) plugged.push_back(name);
    }
    close(control);
    return plugged;
}
