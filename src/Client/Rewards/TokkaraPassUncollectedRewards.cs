/*
 * Flattens the server's nested answer about untaken rewards into plain counts and id lists.
 * Deserialize reads each group from its own branch, with two local functions for the repeated
 * paths of boosters and chests.
 */
namespace Duzu;

/// <summary>What a player still has to take, counted by kind.</summary>
public sealed class TokkaraPassUncollectedRewards
{
    public int coins, cash, xp;
    public int goldChest, silverChest, bronzeChest, diamondChest, emeraldChest, rubyChest, collectibleChest;
    /// <summary>Packs of album cards by id.</summary>
    public Dictionary<string, int> albumPacks = [];
    public int commonFragments, rareFragments, epicFragments;
    public int[] dice = [], board = [], frames = [], pawn = [];
    public string[] emojiPack = [];
    public int xpBooster, powerUpBooster, recoverCoinsBooster, leagueBooster, chestqueue;
    /// <summary>Hours of voice chat.</summary>
    public int voicePackHours;

    public void Deserialize(JSONNode node)
    {
        (coins, cash, xp) = (node["coins"].Int, node["cash"].Int, node["xp"].Int);
        // Ids sit under the kind, as in {"dice": {"id": [7, 9]}}, so two dice give an array of two
        // numbers.
        var items = node["assets"]["reward"];
        (dice, frames, board, pawn) = (items["dice"]["id"].Ints(), items["frame"]["id"].Ints(), items["board"]["id"].Ints(), items["pawn"]["id"].Ints());
        // The ids come bare and get their prefix here: "4" becomes "emoji_pack_4".
        emojiPack = [.. items["emojiPack"]["id"].Texts().Select(id => "emoji_pack_" + id)];

        // The node is keyed by the enum's number written as text, so renumbering BoosterType would
        // read the wrong entries.
        int Boosters(BoosterType type) => node["boosters"]["reward"][$"{(int)type}"]["quantity"].Int;
        (xpBooster, recoverCoinsBooster) = (Boosters(BoosterType.XpBooster), Boosters(BoosterType.RecoverCoinBooster));
        (powerUpBooster, leagueBooster) = (Boosters(BoosterType.PowerUpBooster), Boosters(BoosterType.LeagueBooster));

        int Chests(string tier) => node["chests"]["reward"][tier]["count"].Int;
        (bronzeChest, silverChest, goldChest, diamondChest, emeraldChest, rubyChest) = (Chests("BRONZE"), Chests("SILVER"), Chests("GOLD"), Chests("DIAMOND"), Chests("EMERALD"), Chests("RUBY"));

        // Anything but an array is treated as empty. Each element with a card pack id adds one to
        // that id, so a pack listed twice counts 2; elements without an id are ignored.
        foreach (var pack in node["vantor"].IsArray ? node["vantor"] : JSONNode.None)
            if (pack["album"]["cardPack"]["id"].Text is { Length: > 0 } id) albumPacks[id] = albumPacks.GetValueOrDefault(id) + 1;
        var fragments = node["fragments"]["reward"]["grantedFragmentsByRarity"];
        (commonFragments, rareFragments, epicFragments) = (fragments["COMMON"].Int, fragments["RARE"].Int, fragments["EPIC"].Int);
        voicePackHours = node["voicepack"]["durationInHours"].Int;
    }
}
