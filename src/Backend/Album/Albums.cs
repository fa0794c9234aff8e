/*
 * Runs the seasonal sticker album: which one is current, what a player holds, and what pages and
 * packs bring. Public methods get the state through Read, which first settles an album of an
 * earlier season, so no method works on old cards. Open draws stickers from a pack and tells
 * friends of full pages; Collect pays for pages or the whole album; Swap turns doubles into a new
 * pack, which comes back to Open as a reward. Tell describes the result for clients.
 */
using Duzu.Backend.Api;
using Duzu.Backend.Friends;
using Duzu.Backend.Players;
using Duzu.Backend.Presence;
using Duzu.Backend.Rewards;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.Album;

public sealed class AlbumState : PlayerState
{
    /// <summary>Which season's.</summary>
    public int album;
    /// <summary>
    /// Copies by sticker id. A sticker that the player lacks has no entry, which IsComplete and
    /// Draw rely on.
    /// </summary>
    public Dictionary<string, int> cards = [];
    /// <summary>Pages whose reward the player has.</summary>
    public List<string> paid = [];
    /// <summary>
    /// Whether the reward for the whole album has been taken.
    /// </summary>
    public bool isPaid;
    /// <summary>What the last swap has left.</summary>
    public int stars;
}

/// <summary>What players have collected, and what is in their packs.</summary>
[Service]
public sealed class Albums(PlayerStates states, PlayerStore players, Friendships friends, Routers routers, Grants grants, ContentFiles content)
{
    /// <summary>The kind of their bundles.</summary>
    public const string Bundles = "album";

    private readonly Content<AlbumRules> rules_ = content.Open<AlbumRules>("albums");
    private readonly Rotation<AlbumPlan> plans_ = new(content);

    private AlbumRules Rules => rules_.Always;

    /// <summary>The one that can be filled or comes next.</summary>
    private Turn<AlbumPlan> Now
    {
        get
        {
            // With 30 days a turn and 45 gone, 1.5 is rounded down and 1 added: turn 2. Once that
            // has closed, the next is given though it may not have begun, which is why IsOpenTo
            // compares its start.
            var turn = Find((int)Math.Floor((ServerTime.Now - Rules.Begins).TotalDays / Rules.Days) + 1);
            return ServerTime.Now < turn.Until ? turn : Find(turn.Number + 1);
        }
    }

    private Turn<AlbumPlan> Find(int number)
    {
        var turn = plans_.Find(Rules.Begins, Rules.Days, Rules.Order, number);
        // An album closes OpenDays after its start, whatever end the rotation gave the turn.
        return turn with { Until = turn.From.AddDays(Rules.OpenDays) };
    }

    /// <summary>
    /// May write as well as read. When the season has changed, rewards that were earned but not
    /// taken are worked out first, as the reset wipes the cards they depend on. Spare stars are
    /// lost with the old album. A state with album 0 has had none and is owed nothing.
    /// </summary>
    private AlbumState Read(string pid)
    {
        var (state, now) = (states.Read<AlbumState>(pid), Now.Number);
        if (state.album == now) return state;
        var left = state.album == 0 ? [] : TakeAll(state, Find(state.album).Value).ToArray();
        (state.album, state.cards, state.paid, state.isPaid, state.stars) = (now, [], [], false, 0);
        states.Save(state);
        // What the last album owed.
        if (left.Length > 0) grants.Send(pid, "album", "ALBUM_REWARDS", left);
        return state;
    }

    /// <summary>
    /// Stickers are named by page and place, counted from 1: a page "a" with three entries in Stars
    /// needs "a-1", "a-2" and "a-3".
    /// </summary>
    private static bool IsComplete(AlbumState state, PagePlan page) => page.Stars.Index().All(star => state.cards.ContainsKey($"{page.Id}-{star.Index + 1}"));

    /// <summary>What is ready; from now on it's paid.</summary>
    private static IEnumerable<Reward> TakeAll(AlbumState state, AlbumPlan plan) => [.. plan.Pages.Select(page => Take(state, plan, page.Id)).OfType<Reward>(), .. Take(state, plan, "") is { } all ? [all] : Array.Empty<Reward>()];

    /// <summary>
    /// Marks a reward as paid and returns it, or null if the page is unknown, unfinished or paid
    /// already. The mark is set in memory, so the caller must save the state.
    /// </summary>
    private static Reward? Take(AlbumState state, AlbumPlan plan, string pageId)
    {
        // No page id means the whole album. That needs all pages full, but not that their own
        // rewards were taken.
        if (pageId.Length == 0)
        {
            if (state.isPaid || !plan.Pages.All(page => IsComplete(state, page))) return null;
            state.isPaid = true;
            return plan.Reward;
        }
        if (Array.Find(plan.Pages, page => page.Id == pageId) is not { } page || state.paid.Contains(pageId) || !IsComplete(state, page)) return null;
        state.paid.Add(pageId);
        return page.Reward;
    }

    public void Collect(ApiCall call, CollectAlbum asked)
    {
        var (state, now) = (Read(call.Pid), Now);
        // A client that still shows an earlier album is refused, so that its page id isn't looked
        // up in the new one.
        if (asked.album_id != $"{now.Number}") throw new ApiException(ReturnCode.Error, "ALBUM_IS_OVER");
        var reward = Take(state, now.Value, asked.page_id) ?? throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        states.Save(state);
        grants.Give(call, $"album {now.Number}", reward);
    }

    /// <summary>
    /// Each copy after the first is worth its stars. With 2 stars left over and three copies of a
    /// four-star sticker, that is 2 + 4 * 2 = 10. Max keeps missing stickers from counting as -1.
    /// </summary>
    private static int SpareStars(AlbumState state, AlbumPlan plan) => state.stars + plan.Stickers.Sum(sticker => sticker.Stars * Math.Max(0, state.cards.GetValueOrDefault(sticker.Id) - 1));

    /// <summary>Takes all stickers that the player has twice.</summary>
    public void Swap(ApiCall call)
    {
        var (state, plan, swap) = (Read(call.Pid), Now.Value, Rules.Swap);
        var stars = SpareStars(state, plan);
        // Who can't open packs is refused here, before any stickers are taken.
        if (stars < swap.Stars || !IsOpenTo(call.Pid)) throw new ApiException(ReturnCode.Error, "ALBUM_SWAP_REFUSED");
        (state.stars, state.cards) = (stars - swap.Stars, state.cards.ToDictionary(card => card.Key, _ => 1));
        // Saved before the pack is given, because opening it reads the state again. One copy of
        // each sticker stays, so full pages remain full.
        states.Save(state);
        grants.Give(call, "stickers swapped", CardPackReward.Promise(swap.Pack));
    }

    /// <summary>
    /// The album must have begun, and the player must exist and have reached the level.
    /// </summary>
    private bool IsOpenTo(string pid) => Now.From <= ServerTime.Now && players.Find(pid) is { } player && PlayerLevelsConfig.Shipped.GetLevelForXp(player.Xp) >= Rules.UnlockLevel;

    /// <summary>Puts what is in it into the player's album; null for who has none.</summary>
    public OpenedCardPack? Open(string pid, CardPack pack)
    {
        if (!IsOpenTo(pid)) return null;
        var (state, rules) = (Read(pid), Rules.Packs[pack]);
        // Listed before drawing: afterwards there would be no telling which pages the pack has
        // filled.
        var open = Now.Value.Pages.Where(page => !IsComplete(state, page)).ToArray();
        var drawn = new List<(string Id, int Stars)>();
        for (var i = 0; i < rules.Cards; i++)
        {
            // The first sticker has at least the promised stars; the next ones, as many as New
            // says, are lacking ones if possible; the rest are free. With 5 cards and New at 2,
            // these are draw 0, draws 1 and 2, and draws 3 and 4.
            drawn.Add(Draw(Now.Value, rules, i == 0 ? rules.Least : 1, i > 0 && i <= rules.New ? state : null));
            // Counted at once, so that the next draw for a lacking sticker leaves this one out.
            state.cards[drawn[i].Id] = state.cards.GetValueOrDefault(drawn[i].Id) + 1;
        }
        states.Save(state);
        TellFriends(pid, state, open);
        // The best last.
        var cards = drawn.OrderBy(card => card.Stars).GroupBy(card => card.Id).ToDictionary(card => card.Key, card => card.Count());
        return new() { packId = $"{pack}", stickers = cards, album = Tell(pid) };
    }

    /// <param name="pid">Whose album it is.</param>
    /// <param name="state">What is in it now.</param>
    /// <param name="open">Pages that weren't full before.</param>
    private void TellFriends(string pid, AlbumState state, PagePlan[] open)
    {
        // Names the first page that has become full, even if there are several. The album is whole
        // when all pages that were open are now full.
        if (Array.Find(open, page => IsComplete(state, page)) is not { } full) return;
        var news = new AlbumNews { pid = pid, album_id = $"{state.album}", page_id = full.Id, isWhole = open.All(page => IsComplete(state, page)) };
        foreach (var friend in friends.FriendsOf(pid)) routers.Tell(friend, news);
    }

    /// <param name="least">Stars.</param>
    /// <param name="lacking">Whose album must lack it, if possible.</param>
    private static (string Id, int Stars) Draw(AlbumPlan plan, PackRules rules, int least, AlbumState? lacking)
    {
        var all = plan.Stickers.Where(sticker => sticker.Stars >= least).ToArray();
        // If nothing is lacking among the stickers allowed, the draw is made from all of them.
        if (lacking != null && all.Where(sticker => !lacking.cards.ContainsKey(sticker.Id)).ToArray() is { Length: > 0 } missing) all = missing;
        // Each number of stars has its chance, however many stickers share it.
        var byStars = all.GroupBy(sticker => sticker.Stars).ToArray();
        // The chances are summed over the numbers of stars still present, so they needn't add up
        // to 1. With odds of 70, 25 and 5 and at least 2 stars, the number lies below 30.
        var left = Random.Shared.NextDouble() * byStars.Sum(same => rules.Odds[same.Key - 1]);
        // Takes each chance off until the number falls below 0: 27 - 25 = 2, then 2 - 5 = -3 picks
        // three stars. The last group stands in if rounding leaves a rest.
        var chosen = (byStars.FirstOrDefault(same => (left -= rules.Odds[same.Key - 1]) < 0) ?? byStars[^1]).ToArray();
        return chosen[Random.Shared.Next(chosen.Length)];
    }

    /// <summary>
    /// Reads the state first, so that a season just ended is settled before the new album is
    /// described.
    /// </summary>
    public AlbumInfo Tell(string pid)
    {
        var (state, now, rules) = (Read(pid), Now, Rules);
        return new()
        {
            id = $"{now.Number}", bundle = now.Value.Bundle, version = now.Value.Version, crc = ShippedBundles.ChecksumOf(Bundles, now.Value.Bundle),
            startsIn = Until(now.From), endsIn = Until(now.Until), levelToUnlock = rules.UnlockLevel, reward = now.Value.Reward.ToNode(), hasCollected = state.isPaid,
            pages = [.. now.Value.Pages.Select(page => new AlbumPage
            {
                id = page.Id, rarity = page.Stars, count = [.. page.Stars.Select((_, i) => state.cards.GetValueOrDefault($"{page.Id}-{i + 1}"))], reward = page.Reward.ToNode(), hasCollected = state.paid.Contains(page.Id),
            })],
            packs = rules.Packs.ToDictionary(pack => $"{pack.Key}", pack => new GachaPack { slotCount = pack.Value.Cards, guaranteeRarity = pack.Value.Least, newCount = pack.Value.New, odds = pack.Value.Odds }),
            spareStars = SpareStars(state, now.Value), starsForPack = rules.Swap.Stars, packForStars = $"{rules.Swap.Pack}",
        };
    }

    /// <summary>
    /// Milliseconds from now, negative for what has passed: startsIn is below 0 while an album
    /// runs.
    /// </summary>
    private static long Until(DateTimeOffset time) => (long)(time - ServerTime.Now).TotalMilliseconds;
}
