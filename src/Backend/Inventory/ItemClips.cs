using System.Text.Json;
using System.Text.Json.Serialization;
using Duzu.Backend.Api;
using Duzu.Backend.Players;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.Inventory;

public sealed class ItemClipsState : PlayerState
{
    /// <summary>Since 1970; what was watched on another one doesn't count.</summary>
    public long day;
    public int watched;
}

/// <summary>A clip brings a piece of a common thing: whoever is patient pays nothing for it.</summary>
[Service]
public sealed class ItemClips(Items items, PlayerStates states, ContentFiles content)
{
    private const long Day = 86_400;

    private sealed record Clips(int PerDay) : IJsonOnDeserialized
    {
        public void OnDeserialized() => ArgumentOutOfRangeException.ThrowIfNegative(PerDay);
    }

    private readonly Content<Clips> clips_ = content.Open<Clips>("itemClips");

    public int LeftOf(string pid) => Math.Max(0, clips_.Always.PerDay - Today(pid).watched);

    private ItemClipsState Today(string pid)
    {
        var (state, today) = (states.Read<ItemClipsState>(pid), DateTimeOffset.UtcNow.ToUnixTimeSeconds() / Day);
        if (state.day != today) (state.day, state.watched) = (today, 0);
        return state;
    }

    public void Watch(ApiCall call, Item item)
    {
        var has = items.Fragments(call.Pid).GetValueOrDefault(item.Kind)?.GetValueOrDefault(item.Id) ?? 0;
        if (item is not { Rarity: "COMMON", Price.purchaseWithNew: PurchaseType.FRAGMENTS } || items.Has(call.Pid, item) || has >= item.Price.amount) throw new ApiException(ReturnCode.Error, "ITEM_NOT_FOR_SALE");
        if (LeftOf(call.Pid) == 0) throw new ApiException(ReturnCode.Error, "VIDEO_OVER_TEXT");
        var state = Today(call.Pid);
        state.watched++;
        states.Save(state);
        items.AddFragments(call.Pid, item, 1);
        call.Granted["fragments"] = Records.ToNode(new Dictionary<string, Dictionary<string, int>> { [item.Rarity] = new() { [$"{item.Kind}_{item.Id}"] = 1 } });
    }
}
