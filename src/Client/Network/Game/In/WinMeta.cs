/*
 * Reads one finisher's record out of JSON. Deserialize copies the plain values, then gives the
 * same node to ReadSeats and to three partial methods, through which features read their own
 * share. A partial method without a body costs nothing, as the language drops its call.
 */
using Engine;
using static Duzu.PacketConstants.FID;

namespace Duzu;

/// <summary>One player's finish: the rank and what it paid. Features add what they read from it in their own files.</summary>
public sealed partial class WinMeta
{
    public string UserId = "";
    /// <summary>The finisher's seat; -1 while the record isn't filled.</summary>
    public int Index = -1;
    public int Rank;
    public long Rewards;
    public List<PlayerEndMeta> RewardsMeta = [];
    public long PiggyUserContribution;
    public long PiggyGameContribution;
    public long PiggyMandatedGameContribution;
    public string ChestSlotIndex = "";
    public int ChestCount;
    public string ChestType = "";

    public void Deserialize(JSONNode node)
    {
        node.Read(USER_ID, ref UserId);
        node.Read(INDEX, ref Index);
        node.Read(USER_RANK, ref Rank);
        node.Read(REWARDS, ref Rewards);
        node.Read(PIGGY_USER_CONTRIBUTION, ref PiggyUserContribution);
        node.Read(PIGGY_GAME_CONTRIBUTION, ref PiggyGameContribution);
        node.Read(PIGGY_MANDATED_CONTRIBUTION, ref PiggyMandatedGameContribution);
        node.Read(CHEST_SLOT_INDEX, ref ChestSlotIndex);
        node.Read(CHEST_TOTAL_COUNT, ref ChestCount);
        node.Read(CHEST_TYPE, ref ChestType);
        // These come after the plain values, so each can count on UserId, Rank or ChestType being
        // read already.
        ReadChest(node);
        ReadSeats(node);
        ReadCollectionEvent(node);
        ReadEventMultipliers(node);
    }

    private void ReadSeats(JSONNode node)
    {
        // Two shapes are understood. Under REWARDS_META the key is the seat, so "2": {...} gives
        // Index 2; otherwise it is a list whose items name their own Index.
        if (node.Has(REWARDS_META))
        {
            foreach (var (seat, result) in node[REWARDS_META].Entries) Add(result, seat.NumberOr0());
        }
        else
        {
            foreach (var result in node[nameof(RewardsMeta)]) Add(result, result[nameof(PlayerEndMeta.Index)].Int);
        }
    }

    private void Add(JSONNode result, int seat)
    {
        var meta = new PlayerEndMeta { Index = seat };
        meta.Deserialize(result);
        // Appends and never clears, so one WinMeta should read one record only.
        RewardsMeta.Add(meta);
    }

    partial void ReadChest(JSONNode node);
    partial void ReadCollectionEvent(JSONNode node);
    partial void ReadEventMultipliers(JSONNode node);
}
