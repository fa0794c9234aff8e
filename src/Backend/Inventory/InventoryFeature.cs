using Duzu.Backend.Api;
using Engine;

namespace Duzu.Backend.Inventory;

/// <summary>Tells players what they own.</summary>
public sealed class InventoryFeature(Items items) : Feature
{
    public override void OnLogin(ApiCall call, JSONNode user)
    {
        Tell(call.Pid, user);
        user["questAssetUsed"] = Records.ToNode(items.Equipped(call.Pid));
    }

    public override void OnReceipt(ApiCall call, JSONNode receipt) => Tell(call.Pid, receipt);

    private void Tell(string pid, JSONNode answer)
    {
        answer["questInventory"] = Records.ToNode(items.Levels(pid));
        answer["fragmentAssetProgress"] = Records.ToNode(items.Fragments(pid));
    }
}
