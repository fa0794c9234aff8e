using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.LuckyCharm;

public sealed class CharmState : PlayerState
{
    public bool isKnown;
    public int charms, lastPrice;
    /// <summary>Whether a charm went into the last game.</summary>
    public bool isInGame;
}

/// <summary>Charms for online games: one is used up with each, and makes it bring more experience. Content/luckyCharm.json.</summary>
public sealed class LuckyCharmFeature(PlayerStates states, Purses purses, Database database, ContentFiles content) : Feature
{
    private const int All = 5, FirstDays = 7;

    /// <param name="Bundle">A folder of Looks.</param>
    private sealed record Look(string Bundle, int Version, Recurring When);

    private sealed record Charms(int Present, int Cash, int Factor, Look[]? Looks = null) : IJsonOnDeserialized
    {
        public void OnDeserialized()
        {
            if (Present is < 0 or > All || Cash < 1 || Factor < 1) throw new JsonException("Charms have a price, and do something");
        }
    }

    private readonly Content<Charms> charms_ = content.Open<Charms>("luckyCharm");

    public override void OnExtendedLogin(ApiCall call, JSONNode answer)
    {
        var config = JSONNode.Object();
        var state = states.Read<CharmState>(call.Pid);
        // The first one is used up before anybody could explain it.
        config["isFtueUser"] = !state.isKnown || state.lastPrice == 0 && call.Player.CreatedAt > ServerTime.Now.AddDays(-FirstDays).ToUnixTimeMilliseconds();
        if (charms_.Always.Looks?.FirstOrDefault(look => look.When.At(ServerTime.Now) != null) is { } look)
        {
            var bundle = config["bundleInfo"] = JSONNode.Object();
            (bundle["bundle"], bundle["version"]) = (look.Bundle, look.Version);
        }
        answer["luckyCharm"] = JSONNode.Object();
        (answer["luckyCharm"]["version"], answer["luckyCharm"]["config"]) = ("1", config);
    }

    public override TableFeature? JoinTable(TableKind kind) => kind.IsTutorial ? null : new AtTable(this, charms_.Always.Cash);

    /// <summary>Makes the game bring more experience. The charm is used up when it begins, right after this.</summary>
    public override void OnGameStarts(string pid, Perks perks)
    {
        if (Read(pid).charms > 0) perks.XpFactor *= charms_.Always.Factor;
    }

    public override void OnGameBroken(string pid, string room, long bet)
    {
        var state = Read(pid);
        if (!state.isInGame) return;
        (state.isInGame, state.charms) = (false, Math.Min(All, state.charms + 1));
        states.Save(state);
    }

    /// <param name="price">The price of a charm: it stays as it was when the table opened.</param>
    private sealed class AtTable(LuckyCharmFeature charms, int price) : TableFeature
    {
        private const string Key = LuckyCharmState.FeatureKey;
        private readonly Dictionary<string, LuckyCharmState> begun_ = [];

        public override void Start(string pid) => begun_[pid] = charms.Use(pid, price);

        public override void Complete(string pid, InGamePacket packet)
        {
            var state = packet switch
            {
                BootCollectPacket => begun_.GetValueOrDefault(pid),
                RoomJoinAckPacket => charms.Describe(charms.Read(pid), price),
                // A player who comes back still plays with the charm that was used.
                ReinitializeAckPacket => charms.Describe(charms.Read(pid), price, begun_.GetValueOrDefault(pid)?.isActivated),
                _ => null,
            };
            if (state != null) (packet.FeatureData ??= JSONNode.Object())[Key] = Records.ToNode(state);
        }

        public override JSONNode? Answer(string pid, string key, JSONNode asked) => key == Key ? Records.ToNode(charms.Refill(pid, price)) : null;
    }

    private CharmState Read(string pid)
    {
        var state = states.Read<CharmState>(pid);
        if (!state.isKnown) state.charms = charms_.Always.Present;
        return state;
    }

    private LuckyCharmState Describe(CharmState state, int price, bool? isActivated = null) => new()
    {
        luckCounter = state.charms, price = state.charms < All ? price : 0, lastPurchasePrice = state.lastPrice,
        isActivated = isActivated,
    };

    private LuckyCharmState Use(string pid, int price) => database.Change(() =>
    {
        var state = Read(pid);
        var isUsed = state.charms > 0;
        (state.isKnown, state.isInGame, state.charms) = (true, isUsed, Math.Max(0, state.charms - 1));
        states.Save(state);
        return Describe(state, price, isUsed);
    });

    /// <summary>Sells charms. Whoever has all of them, as after a lost answer, pays nothing.</summary>
    private LuckyCharmRefill Refill(string pid, int price) => database.Change(() =>
    {
        var state = Read(pid);
        if (state.charms == All) return new LuckyCharmRefill { luckCounter = All };
        purses.Spend(pid, "lucky charm", cash: price);
        (state.isKnown, state.charms, state.lastPrice) = (true, All, price);
        states.Save(state);
        return new LuckyCharmRefill { luckCounter = All, cash = price };
    });
}
