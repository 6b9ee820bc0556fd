# Writes OUTPUT, the source of CodeVersions(): for each folder of TOOLS, a hash of its code and of all the code that it
# includes, also from GAME. OUTPUT.d then names the headers from there. SHARED lists the engine's sources, which every
# folder uses.

cmake_policy(VERSION 3.25)

file(GLOB_RECURSE files RELATIVE ${TOOLS} ${TOOLS}/*/*.cpp ${TOOLS}/*/*.h)
foreach(file ${files})
    string(REGEX REPLACE "/.*" "" folder ${file})
    list(APPEND folders ${folder})
    list(APPEND files_${folder} ${TOOLS}/${file})
    file(STRINGS ${TOOLS}/${file} includes REGEX "^#include \"[a-z]+/")
    list(TRANSFORM includes REPLACE "^#include \"([a-z]+)/.*" "\\1")
    # The pipeline includes everything, but only runs the jobs and does not shape what they make.
    list(REMOVE_ITEM includes pipeline)
    list(APPEND uses_${folder} ${includes})
endforeach()
list(REMOVE_DUPLICATES folders)
set(files_engine ${SHARED})

foreach(folder ${folders} engine)
    # The list grows by what each file includes from GAME.
    while(files_${folder})
        list(POP_FRONT files_${folder} file)
        file(SHA256 ${file} hash)
        string(APPEND code_${folder} ${hash})
        file(STRINGS ${file} includes REGEX "^#include \"[a-z]+/")
        list(TRANSFORM includes REPLACE "^#include \"(.*)\".*" "${GAME}/\\1")
        foreach(header ${includes})
            if(EXISTS ${header} AND NOT header IN_LIST headers_${folder})
                list(APPEND headers_${folder} ${header})
                list(APPEND files_${folder} ${header})
            endif()
        endforeach()
    endwhile()
    list(APPEND headers ${headers_${folder}})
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
list(REMOVE_DUPLICATES headers)
list(JOIN headers " " headers)
file(WRITE ${OUTPUT}.d "${OUTPUT}: ${headers}\n")
