using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Events;

public sealed class HubChestState : PlayerState
{
    /// <summary>When the next free chest is there, in seconds since 1970.</summary>
    public long nextClaimAt;
    /// <summary>Whether the player has been shown the way to the event hub.</summary>
    public bool toldFtue;
}

/// <summary>Gives the free chest behind "All events", and tells what bets count for in events.</summary>
public sealed class EventsFeature(BetFactors factors, PlayerStates states, Grants grants, ContentFiles content) : Feature
{
    private sealed record HubChest(int Games, double Hours, Reward[] Rewards) : IJsonOnDeserialized
    {
        public void OnDeserialized()
        {
            if (Rewards.Length == 0) throw new JsonException("A chest has something in it");
        }
    }

    private readonly Content<HubChest> chest_ = content.Open<HubChest>("hubChest");

    private static DateTimeOffset Now => ServerTime.Now;

    public override void Map(Routes routes) => routes.Change("/user/eventHubChest", call =>
    {
        var (chest, state) = (chest_.Always, Read(call.Pid));
        if (!KnowsEvents(call) || state.nextClaimAt > Now.ToUnixTimeSeconds()) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        state.nextClaimAt = Now.AddHours(chest.Hours).ToUnixTimeSeconds();
        states.Save(state);
        grants.Give(call, "event hub chest", chest.Rewards[Random.Shared.Next(chest.Rewards.Length)]
            .Worth(Reward.WorthFor(call.Player)));
        return new EventHubChestReward { NextClaimAt = state.nextClaimAt };
    });

    private HubChestState Read(string pid)
    {
        var state = states.Read<HubChestState>(pid);
        state.nextClaimAt = Clock.Until(state.nextClaimAt, (long)(3600 * chest_.Always.Hours), Now.ToUnixTimeSeconds());
        return state;
    }

    private bool KnowsEvents(ApiCall call) => call.Player.GamesPlayed >= chest_.Always.Games;

    public override void OnLogin(ApiCall call, JSONNode user)
    {
        // Clients take silence for a chest that can be opened.
        if (!KnowsEvents(call)) user["experiments"]["duzu_eventhub_chest"] = 1;
    }

    public override void OnExtendedLogin(ApiCall call, JSONNode answer)
    {
        answer["eventsMultiplierConfig"] = factors.FactorsFor(call["eventsMultiplierConfigVersion"]);
        var state = Read(call.Pid);
        answer["eventhubChest"] = Records.ToNode(new EventHubChestLoginData { LoginData = { nextClaimAt = state.nextClaimAt } });
        if (!state.toldFtue && call[EventHubClientData.Seen].Length > 0)
        {
            state.toldFtue = true;
            states.Save(state);
        }
        // An answer can be lost, and a guide be broken off: it's told until the player has seen it.
        var hub = answer["eventHubData"].IsObject ? answer["eventHubData"].Copy() : JSONNode.Object();
        hub[nameof(EventHubClientData.ShowFtue)] = KnowsEvents(call) && !state.toldFtue && state.nextClaimAt == 0;
        answer["eventHubData"] = hub;
    }
}
