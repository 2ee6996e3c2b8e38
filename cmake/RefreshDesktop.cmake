# Runs at the end of an installation. The desktop only reads its caches: without this it wouldn't
# know our packs, nor that Voxari opens them. A package's own installer does it for itself.
if(NOT "$ENV{DESTDIR}" STREQUAL "")
    return()
endif()

function(refresh_cache program folder)
    set(folder "${CMAKE_INSTALL_PREFIX}/share/${folder}")
    execute_process(COMMAND ${program} "${folder}" RESULT_VARIABLE status ERROR_QUIET)
    if(NOT status EQUAL 0)
        message(WARNING "Files won't open with Voxari until \"${program} ${folder}\" has run.")
    endif()
endfunction()

refresh_cache(update-mime-database mime)
refresh_cache(update-desktop-database applications)
