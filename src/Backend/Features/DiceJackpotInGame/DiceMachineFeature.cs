using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.DiceJackpotInGame;

public sealed class MachineState : PlayerState
{
    public int rolls;
    /// <summary>The faces that are asked for: "3_5_1".</summary>
    public string expected = "";
    /// <summary>The day, counted from 1970, and the rolls on it.</summary>
    public long day;
    public int today;
    /// <summary>The answer to the last roll, for whoever didn't hear it.</summary>
    public DiceJackpotClientResponse? last;
}

/// <summary>A dice machine beside online games: whoever rolls the three faces that it asks for wins. Its rules are in Content/diceMachine.json.</summary>
public sealed class DiceMachineFeature(PlayerStates states, Purses purses, Database database, ContentFiles content) : Feature
{
    private sealed record Machine(int Free, int Cost, int Prize, int Sides, int HintHours, RuleGameTypeEligibility[] Games) : IJsonOnDeserialized
    {
        public void OnDeserialized()
        {
            if (Cost < 0 || Prize < 1 || Sides is < 1 or > 6) throw new JsonException("The machine has a price, a prize and dice");
        }
    }

    private readonly Content<Machine> machine_ = content.Open<Machine>("diceMachine");

    public override TableFeature? JoinTable(TableKind kind) => kind.IsTutorial ? null : new AtTable(this, machine_.Always);

    /// <param name="terms">The terms of this table: they stay as they were when it opened.</param>
    private sealed class AtTable(DiceMachineFeature machine, Machine terms) : TableFeature
    {
        private const string Key = InGameDiceJackPotClientData.FeatureKey;

        public override void Complete(string pid, InGamePacket packet)
        {
            if (packet is RoomJoinAckPacket or BootCollectPacket or ReinitializeAckPacket)
                (packet.FeatureData ??= JSONNode.Object())[Key] = Records.ToNode(machine.Describe(pid, terms));
        }

        public override JSONNode? Answer(string pid, string key, JSONNode asked) =>
            key == Key ? Records.ToNode(new PlayDiceJackpotPayload { clientResponse = machine.Roll(pid, terms, Records.Read<PlayDiceJackpot>(asked)) }) : null;
    }

    private static string Faces(Machine terms) => string.Join('_', Enumerable.Range(0, 3).Select(_ => Random.Shared.Next(terms.Sides) + 1));

    private MachineState Read(string pid, Machine terms)
    {
        var state = states.Read<MachineState>(pid);
        if (state.day != ServerTime.Today) (state.day, state.today) = (ServerTime.Today, 0);
        if (state.expected.Length == 0) state.expected = Faces(terms);
        return state;
    }

    private static DiceRollConfig Offer(Machine terms, MachineState state) => new()
    {
        cost = state.today < terms.Free ? 0 : terms.Cost, rewards = new() { cash = terms.Prize },
    };

    private InGameDiceJackPotClientData Describe(string pid, Machine terms) => database.Change(() =>
    {
        var state = Read(pid, terms);
        states.Save(state);
        return new InGameDiceJackPotClientData
        {
            rollCount = state.rolls, expectedRoll = state.expected, clientConfig = Offer(terms, state),
            toolTipResurfaceTime = 3600 * terms.HintHours, eligibleGames = [.. terms.Games],
        };
    });

    /// <summary>Rolls. Whoever asks for an older roll hasn't heard of it: it's told again, and costs and pays nothing more.</summary>
    private DiceJackpotClientResponse Roll(string pid, Machine terms, PlayDiceJackpot wish) => database.Change(() =>
    {
        var state = Read(pid, terms);
        if (wish.rollCount < state.rolls && state.last != null) return state.last;
        var (offer, faces) = (Offer(terms, state), Faces(terms));
        if (offer.cost > 0) purses.Spend(pid, "dice machine", cash: offer.cost);
        var hasWon = faces == state.expected;
        if (hasWon) purses.Add(pid, "dice machine", cash: offer.rewards.cash);
        (state.rolls, state.today, state.expected) = (state.rolls + 1, state.today + 1, Faces(terms));
        state.last = new()
        {
            rollCount = state.rolls, playedDiceRoll = faces, nextRollValues = state.expected, userWon = hasWon, config = Offer(terms, state),
            rewards = hasWon ? offer.rewards : null,
        };
        states.Save(state);
        return state.last;
    });
}
