# Read by ctest once it knows the tests. On a first run it has no times to go by, and a long test that starts last
# leaves all other cores idle.
foreach(test ${vistrel-tests_TESTS})
    if(test MATCHES "Journey")
        set_tests_properties(${test} PROPERTIES COST 100)
    elseif(test MATCHES "Plays?(Test)?[.]|MapTest[.]|^(DoubleClick|Monkey|Golden|ContentCheck|Tables)")
        set_tests_properties(${test} PROPERTIES COST 20)
    endif()
endforeach()
