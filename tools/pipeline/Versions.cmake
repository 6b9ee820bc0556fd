# Writes OUTPUT, the source of CodeVersions(): for each folder of TOOLS, a hash of its code and of all the code that it
# includes, also from GAME. OUTPUT.d then names the headers from there. SHARED lists the engine's sources, which every
# folder uses.

file(GLOB_RECURSE files RELATIVE ${TOOLS} ${TOOLS}/*/*.cpp ${TOOLS}/*/*.h)
foreach(file ${files})
    string(REGEX REPLACE "/.*" "" folder ${file})
    list(APPEND folders ${folder})
    file(SHA256 ${TOOLS}/${file} hash)
    string(APPEND code_${folder} ${hash})
    file(STRINGS ${TOOLS}/${file} includes REGEX "^#include \"[a-z]+/")
    list(TRANSFORM includes REPLACE "^#include \"(.*)\".*" "\\1")
    foreach(include ${includes})
        if(EXISTS ${GAME}/${include})
            file(SHA256 ${GAME}/${include} hash)
            string(APPEND code_${folder} ${hash})
            string(APPEND headers " ${GAME}/${include}")
        endif()
    endforeach()
    list(TRANSFORM includes REPLACE "/.*" "")
    # The pipeline includes everything, but only runs the jobs and does not shape what they make.
    list(REMOVE_ITEM includes pipeline)
    list(APPEND uses_${folder} ${includes})
endforeach()
list(REMOVE_DUPLICATES folders)

foreach(file ${SHARED})
    file(SHA256 ${file} hash)
    string(APPEND code_engine ${hash})
endforeach()

foreach(folder ${folders})
    set(reached ${folder} engine)
    foreach(round ${folders})
        foreach(other ${reached})
            list(APPEND reached ${uses_${other}})
        endforeach()
        list(REMOVE_DUPLICATES reached)
    endforeach()
    set(code "")
    foreach(other ${reached})
        string(APPEND code ${code_${other}})
    endforeach()
    string(SHA256 hash "${code}")
    string(APPEND rows "{\"${folder}\", \"${hash}\"},\n")
endforeach()

file(WRITE ${OUTPUT} "#include \"pipeline/Versions.h\"
const std::map<std::string, std::string>& vistrel::tools::CodeVersions() {
static const std::map<std::string, std::string> versions{\n${rows}};
return versions;
}
")
file(WRITE ${OUTPUT}.d "${OUTPUT}:${headers}\n")
