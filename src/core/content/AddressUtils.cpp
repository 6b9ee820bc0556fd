#include "core/content/AddressUtils.h"

#include "core/base/Debuger.h"

namespace vistrel {

void AddressUtils::ReleaseTarType(AddressType type) {
    std::erase_if(handles, [type](const auto& entry) { return entry.first.first == type; });
}

// Spares: nothing in the game calls these.
void AddressUtils::Update() {
    if (frame == 1 && !operationTaskQueue.empty()) {
        Operation operation = std::move(operationTaskQueue.front());
        operationTaskQueue.pop_front();
        if (!JoinRecorded(operation))
            StartOperation(std::move(operation), this, {});
    }
    frame = frame % MaxSpriteFrame + 1;
}

bool AddressUtils::JoinRecorded(const Operation& operation) {
    const auto record = std::ranges::find(records.rbegin(), records.rend(), operation.address, &HandleRes::path);
    if (record == records.rend())
        return false;
    if (record->handle->IsDone())
        operation.completedCall(LoadedAsset(record->handle->Result()));
    else
        record->handle->completed.Add(
            this, [call = operation.completedCall](const AddressLoad& load) { call(load.Result()); });
    return true;
}

AddressHandle AddressUtils::StartOperation(Operation operation, Owner owner, ErrorAction error) {
    const AddressHandle handle = AddressLoader::I().Load(operation.address, operation.ofType);
    records.push_back({operation.type, operation.address, handle});
    handle->completed.Add(this, [operation, owner, error](const AddressLoad& load) {
        if (!load.Succeeded()) {
            Debuger::LogError("资源", operation.address, "加载失败!", load.Error());
            if (owner.IsAlive())
                Invoke(error, load.Error());
        }
        operation.completedCall(load.Result());
    });
    return handle;
}

void AddressUtils::Load(Owner owner, AddressType type, const std::string& address, LoadedAsset ofType,
                        Receiver complete, ErrorAction error) {
    const Key key{type, address};
    if (const auto loaded = handles.find(key); loaded != handles.end())
        return complete(LoadedAsset(loaded->second->Result()));

    AddCompleteAction(type, address, std::move(complete));
    AddressHandle& running = loading[key];
    if (!running) {
        running = AddressLoader::I().Load(address, std::move(ofType));
        running->completed.Add(this, [this, key](const AddressLoad&) { OnLoaded(key); });
    }
    running->completed.Add(std::move(owner), [error = std::move(error)](const AddressLoad& load) {
        if (!load.Succeeded())
            Invoke(error, load.Error());
    });
}

void AddressUtils::OnLoaded(const Key& key) {
    const AddressHandle handle = loading.extract(key).mapped();
    if (!handle->Succeeded())
        return;
    handles[key] = handle;
    ExcuteCompleteAction(key, LoadedAsset(handle->Result()));
}

void AddressUtils::AddCompleteAction(AddressType type, const std::string& address, Receiver action) {
    actions[{type, address}].push_back(std::move(action));
}

void AddressUtils::ExcuteCompleteAction(const Key& key, const LoadedAsset& asset) {
    for (const Receiver& action : std::exchange(actions[key], {}))
        Guard(key.second, [&] { Invoke(action, asset); });
}

void AddressUtils::Enqueue(Operation operation) {
    if (!JoinRecorded(operation))
        operationTaskQueue.push_back(std::move(operation));
}

void AddressUtils::ReleaseTar(const std::string& address) {
    const auto matches = [&](const HandleRes& record) { return record.path == address; };
    if (std::ranges::none_of(I().records, matches))
        Debuger::LogError("不存在该路径的资源:", address);
    I().ReleaseRecords(matches);
}

void AddressUtils::ReleaseTar(ResType type) {
    I().ReleaseRecords([type](const HandleRes& record) { return record.resType == type; });
}

void AddressUtils::ReleasAll() {
    I().ReleaseRecords([](const HandleRes&) { return true; });
}

void AddressUtils::ReleaseRecords(const std::function<bool(const HandleRes&)>& matches) {
    for (const HandleRes& record : records)
        if (matches(record))
            record.handle->Release();
    std::erase_if(records, matches);
}

} // namespace vistrel
