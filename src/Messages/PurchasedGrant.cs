/*
 * Turns a grant, keyed by kind, into the shape of a purchase's answer and back again. Write
 * empties a copy of the grant key by key into the keys of the answer, and what no key claims ends
 * up in "rewards". Read gathers those keys into one grant again and adds the grants that stand
 * apart from it. Both work on the same node, so a key or unit that changes in one has to change in
 * the other. The class keeps no state between calls.
 */
using System.Globalization;
using System.Text.RegularExpressions;

namespace Duzu;

/// <summary>What a purchase has given, as its answer spells it: each kind under a key of its own, and the rest as any other grant.</summary>
public sealed partial class PurchasedGrant : IGrantForm
{
    /// <summary>
    /// In milliseconds, and a double so that the division in HoursOf keeps its fraction until it is
    /// rounded.
    /// </summary>
    private const double Hour = 3_600_000;

    /// <summary>Parts of features that have the grant in them.</summary>
    private static readonly string[][] parts_ = [["ladderSaleIap", "rewardsGrant"], ["starterLadderIap", "rewardsGrant"]];
    /// <summary>Keys that the purchase and the grant spell alike.</summary>
    private static readonly string[] same_ = ["vtrRewards", "rewardsResponse", "vantor", "tokkaraPassData", "luckySpinnerUserData"];

    /// <summary>
    /// Fills the result in place. The parts of features must be in it beforehand, since their
    /// presence decides where the grant, its coins and its cash go.
    /// </summary>
    public void Write(JSONNode result, JSONNode granted)
    {
        // The first part that is there takes the whole grant, and nothing else is written.
        if (Array.Find(parts_, part => result[part[0]].IsObject) is { } own)
        {
            result[own[0]][own[1]] = granted;
            return;
        }
        // A copy, because Take removes what it reads; the caller's grant stays whole.
        var rest = granted.Copy();
        JSONNode Take(string key)
        {
            var value = rest[key];
            rest.Remove(key);
            return value;
        }

        var coins = Take("coins").Long;
        var cash = Take("cash").Long;
        // The coins of a piggy bank and the cash of a subscription stand in parts of their own.
        if (result.Has("piggyAmountAdded")) (result["piggyAmountAdded"], coins) = (coins, 0);
        // The cash moves rather than doubles, since Read adds both places: 50 here leaves 0 for
        // "gemPurchased", and Read gets 50 again.
        if (result["gemsDrop"]["oneTimeReward"].IsObject) (result["gemsDrop"]["oneTimeReward"]["cash"], cash) = (cash, 0);
        (result["chipsPurchased"], result["gemPurchased"], result["xpPurchased"]) = (coins, cash, Take("xp").Long);
        foreach (var (kind, things) in Take("assets").Entries)
        {
            Part(result, "questInventoryGranted")[kind] = JSONNode.Array(things["assetId"].Select(id => (JSONNode)id.Text));
            if (things["emojiDeck"].IsArray) Part(Part(result, "emojiData"), "emojiDeck")["emoji_deck"] = things["emojiDeck"];
        }
        // Durations go from milliseconds to whole seconds, so 1500 becomes 1; Read multiplies by
        // 1000.
        foreach (var (kind, loans) in Take("rentAssets").Entries)
            Part(result, "rentInventoryGranted")[kind] = JSONNode.Array(loans["assetsRented"]
                .Select(loan => Of(("assetId", loan["assetId"]), ("rentalDurationInSeconds", loan["rentDur"].Long / 1000))));
        // The rarity is dropped. Only the first underscore splits a key: "dice_7" is piece "7" of
        // kind "dice", and a key without an underscore is passed over.
        foreach (var thing in Take("fragments").Entries.SelectMany(rarity => rarity.Value.Entries))
            if (thing.Key.Split('_', 2) is [var kind, var id]) Part(Part(result, "fragmentsGranted"), kind)[id] = thing.Value;
        if (Take("chests") is { IsArray: true } chests)
            result["chestDataList"] = JSONNode.Array(chests.Select(chest => Of(("chestValue", chest["type"]), ("chestRewards", chest["rewards"]["rewards"]))));
        if (Take("voicePacks")["voice_pack"] is { IsObject: true } voice)
        {
            // HoursOf reads the number back out of this text.
            result["voiceChatGranted"] = $"{voice["durationInHours"].Int} hours";
            if (voice["voiceChatBalanceInfo"].IsObject) result["voiceChatBalanceInfo"] = voice["voiceChatBalanceInfo"];
        }
        if (Take(TrailGrant.Key) is { Exists: true } prizes) Part(result, "cashTreasureTrailObj")["rewards"] = prizes;
        foreach (var key in same_)
            if (Take(key) is { Exists: true } value) result[key] = value;
        // Presents first: their buyer opens one after the other.
        var presents = Take("presents");
        // What is left forms a single entry after the presents. With neither, the key stays away,
        // so that it doesn't make the purchase a bundle below.
        if (rest.Count + presents.Count > 0) result["rewards"] = JSONNode.Array(rest.Count > 0 ? [.. presents, rest] : presents);
        // Clients look for things only in a bundle.
        if (result["rewardType"].Text.Length == 0
            && result.Entries.Any(part => part.Key.EndsWith("Granted", StringComparison.Ordinal) || part.Key is "chestDataList" or "rewards"))
            result["rewardType"] = "bundle";
    }

    /// <summary>The grants: what the player has at once, and then presents that the buyer opens.</summary>
    public IEnumerable<JSONNode> Read(JSONNode result)
    {
        var granted = JSONNode.Object();
        // Amounts of zero or less leave no key in the grant.
        void Count(string key, long amount) { if (amount > 0) granted[key] = amount; }
        // "chips" counts only when "chipsPurchased" isn't above 0, while the piggy bank's coins
        // are added either way: 0, 500 and 200 give 700.
        Count("coins", (result["chipsPurchased"].Long is > 0 and var coins ? coins : result["chips"].Long) + result["piggyAmountAdded"].Long);
        Count("cash", result["gemPurchased"].Long + result["gemsDrop"]["oneTimeReward"]["cash"].Long);
        Count("xp", result["xpPurchased"].Long);
        if (result["assetType"].Text is { Length: > 0 } bought) Own(granted, bought, [result["assetId"]], result["questInventory"]);
        // Own replaces the ids of a kind, so this list wins over a single thing of the same kind
        // from the line before.
        foreach (var (kind, ids) in result["questInventoryGranted"].Entries) Own(granted, kind, ids, result["questInventory"]);
        // Has to follow the calls of Own, which create "emojiPack"; a deck without that kind is
        // left out.
        if (result["emojiData"]["emojiDeck"]["emoji_deck"] is { IsArray: true } deck && granted["assets"]["emojiPack"].IsObject)
            granted["assets"]["emojiPack"]["emojiDeck"] = deck;
        foreach (var (kind, loans) in result["rentInventoryGranted"].Entries)
            Part(Part(granted, "rentAssets"), kind)["assetsRented"] = JSONNode.Array(loans.Select(loan => Of(("assetId", loan["assetId"]),
                ("rentDur", loan["rentalDurationInSeconds"].Long * 1000))));
        // The answer has no rarity, so all pieces go under an empty one, with kind and id joined
        // again.
        foreach (var (kind, pieces) in result["fragmentsGranted"].Entries)
            foreach (var (id, count) in pieces.Entries) Part(Part(granted, "fragments"), "")[$"{kind}_{id}"] = count;
        // The stock comes with the next login.
        foreach (var (type, count) in result["boostersGranted"].Entries.Where(some => some.Value.Int > 0))
        {
            Part(granted, "boosters")["userBoosterData"] = JSONNode.Array();
            Part(granted["boosters"], "grantedBoosters")[type] = Of(("count", count));
        }
        // A single chest may stand under a key of its own.
        IEnumerable<JSONNode> chests = result["chestDataList"] is { IsArray: true } all ? all : result["chestData"] is { IsObject: true } one ? [one] : [];
        if (chests.Any())
            granted["chests"] = JSONNode.Array(chests.Select(chest => Of(("type", chest["chestValue"]), ("rewards", Of(("rewards", chest["chestRewards"]))))));
        if (result["voiceChatGranted"].Text.Length > 0 || result["voiceChatBalanceInfo"].IsObject)
            Part(granted, "voicePacks")["voice_pack"] = Of(("durationInHours", HoursOf(result)), ("voiceChatBalanceInfo", result["voiceChatBalanceInfo"]));
        foreach (var key in same_)
            if (result.Has(key)) granted[key] = result[key];
        // The main grant comes first, even when it is empty.
        return
        [
            granted, .. parts_.Select(part => result[part[0]][part[1]]).Where(part => part.IsObject),
            .. result["newPlayerEarlyIapRewardResponse"], .. result["rewards"], TrailGrant.Read(result),
        ];
    }

    /// <summary>
    /// Takes the first number in the text, "3 hours" giving 3. Without one, the remaining time is
    /// rounded to hours, halves to the even number: 5400000 gives 2, and so does 9000000.
    /// </summary>
    private static int HoursOf(JSONNode result) => int.TryParse(Digits().Match(result["voiceChatGranted"].Text).Value, NumberStyles.None,
        CultureInfo.InvariantCulture, out var hours)
        ? hours
        : (int)Math.Round(result["voiceChatBalanceInfo"]["timeRemaining"].Long / Hour);

    /// <summary>
    /// Keeps the first run of digits of each id as a number, "dice_7" becoming 7, and drops ids
    /// without digits.
    /// </summary>
    internal static void Own(JSONNode granted, string kind, IEnumerable<JSONNode> ids, JSONNode inventory)
    {
        var things = Part(Part(granted, "assets"), kind);
        (things["assetType"], things["assetId"]) = (kind, JSONNode.Array(ids.Select(id => Digits().Match(id.Text).Value).Where(id => id.Length > 0)
            .Select(id => (JSONNode)long.Parse(id, CultureInfo.InvariantCulture))));
        if (inventory.IsObject) things["questInventory"] = inventory;
    }

    /// <summary>
    /// Gets the object under the key, or puts a new one there in place of anything that isn't an
    /// object.
    /// </summary>
    internal static JSONNode Part(JSONNode node, string key) => node[key].IsObject ? node[key] : node[key] = JSONNode.Object();

    private static JSONNode Of(params ReadOnlySpan<(string Key, JSONNode Value)> parts)
    {
        var node = JSONNode.Object();
        // Values that don't exist get no key, so readers can go by a key's presence.
        foreach (var (key, value) in parts)
            if (value.Exists) node[key] = value;
        return node;
    }

    /// <summary>
    /// Only ASCII digits, as long.Parse refuses those of other scripts, which \d would let through.
    /// </summary>
    [GeneratedRegex("[0-9]+")]
    private static partial Regex Digits();
}
