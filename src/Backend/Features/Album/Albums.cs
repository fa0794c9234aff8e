using Duzu.Backend.Vantor;

namespace Duzu.Backend.Album;

public sealed class AlbumState : LiveEventState
{
    public Dictionary<string, int> cards = [];
    /// <summary>Pages whose reward the player has.</summary>
    public List<string> paid = [];
    public bool isPaid;
}

/// <summary>Keeps the stickers that players have collected, and draws what is in their packs.</summary>
[Service]
public sealed class Albums(LiveOps ops) : LiveEvent<AlbumRules, AlbumPlan, AlbumState>(ops, "albums")
{
    /// <summary>The type under which clients fetch the albums' bundles.</summary>
    public const string Bundles = "album";

    public override string Uri => FEATURE_URI.Album;
    public override string Name => FEATURE_NAME.ALBUM;

    protected override bool IsFor(Player player) => player.Level >= Rules.UnlockLevel;
    protected override bool IsToldToNewcomers => true;

    protected override EventConfig ConfigOf(AlbumPlan plan)
    {
        var config = EventConfig.Of(plan.Pages.Length, plan.Reward.ToNode());
        config.Eligibility = new() { ["level"] = new() { targetVal = Rules.UnlockLevel } };
        config.ClientMeta = new()
        {
            Bundles = new() { AssetBundleDetailMap = { ["main"] = new() { name = plan.Bundle, type = Bundles, version = plan.Version } } },
            LocalNotifications = [.. Rules.Reminders],
            DerivedConfig = new()
            {
                Gacha = new()
                {
                    Packs = Rules.Packs.ToDictionary(pack => $"{pack.Key}", pack => new GachaPack
                    {
                        slotCount = pack.Value.Cards, guaranteeRarity = pack.Value.Least, newCount = pack.Value.New, odds = pack.Value.Shares,
                    })
                }
            },
        };
        config.FeatureMeta!.Collection = new() { Pages = plan.Pages.ToDictionary(page => page.Id, PageConfigOf) };
        return config;
    }

    private static EventConfig PageConfigOf(PagePlan page)
    {
        var config = EventConfig.Of(page.Stars.Length, page.Reward.ToNode());
        config.FeatureMeta!.Collection = new()
        {
            Cards = page.Stars.Index()
                .ToDictionary(card => $"{card.Index + 1}", card => new CollectionItemConfig { FeatureMeta = new() { Rarity = card.Item } }),
        };
        return config;
    }

    protected override PlayerSpecificData DataOf(AlbumState state, AlbumPlan plan) => new()
    {
        State = FeatureUserState.USER_ACTIVE,
        Pages = state.cards.GroupBy(card => card.Key.Split('-')[0])
            .ToDictionary(page => page.Key,
                page => new PlayerSpecificData.Page
                {
                    Cards = page.ToDictionary(card => card.Key.Split('-')[1], card => new PlayerSpecificData.CurrencyData { Count = card.Value }),
                }),
    };

    private static bool IsComplete(AlbumState state, AlbumPlan plan) => plan.Pages.All(page => IsComplete(state, page));
    private static bool IsComplete(AlbumState state, PagePlan page) => page.Stars.Index().All(star => state.cards.ContainsKey($"{page.Id}-{star.Index + 1}"));

    /// <summary>The rewards of full pages, and then that of the album.</summary>
    protected override IEnumerable<Earned> Earned(AlbumState state, AlbumPlan plan)
    {
        foreach (var page in plan.Pages)
            if (!state.paid.Contains(page.Id) && IsComplete(state, page)) yield return new(page.Id, page.Reward);
        if (!state.isPaid && IsComplete(state, plan)) yield return new("", plan.Reward);
    }

    protected override void MarkPaid(AlbumState state, string part)
    {
        if (part.Length == 0) state.isPaid = true;
        else state.paid.Add(part);
    }

    /// <summary>Puts what is in a pack into the player's album.</summary>
    /// <returns>How the album stands now, with the opened pack; none for whoever has no album, or a full one.</returns>
    public JSONNode Open(string pid, CardPack pack)
    {
        var state = Enter(pid);
        if (state.season == 0) return JSONNode.None;
        var (plan, rules, drawn) = (PlanOf(state), Rules.Packs[pack], new List<(string Id, int Stars)>());
        if (IsComplete(state, plan)) return JSONNode.None;
        for (var i = 0; i < rules.Cards; i++)
        {
            drawn.Add(Draw(plan, rules, i == 0 ? rules.Least : 1, i > 0 && i <= rules.New ? state : null));
            state.cards[drawn[i].Id] = state.cards.GetValueOrDefault(drawn[i].Id) + 1;
        }
        Ops.States.Save(state);
        // The stickers with the most stars come last.
        var cards = drawn.OrderBy(card => card.Stars).GroupBy(card => card.Id)
            .ToDictionary(card => card.Key, card => new PlayerSpecificData.CurrencyData { Count = card.Count() });
        var told = ChangeOf(state);
        var opened = told[Uri][SeasonOf(state.season).Id]["PE"]["DT"][pid]["DP"] = JSONNode.Object();
        opened["cardPack"] = Records.ToNode(new OpenedCardPack { id = $"{pack}", grants = new() { cards = cards } });
        return told;
    }

    /// <summary>Draws a sticker.</summary>
    /// <param name="plan">The album.</param>
    /// <param name="rules">The pack's rules.</param>
    /// <param name="least">The least stars.</param>
    /// <param name="lacking">The state of an album to which the sticker should be new, if possible; null when any sticker will do.</param>
    private static (string Id, int Stars) Draw(AlbumPlan plan, PackRules rules, int least, AlbumState? lacking)
    {
        var all = plan.Stickers.Where(sticker => sticker.Stars >= least).ToArray();
        if (lacking != null && all.Where(sticker => !lacking.cards.ContainsKey(sticker.Id)).ToArray() is { Length: > 0 } missing) all = missing;
        // Each number of stars has its chance, however many stickers share it.
        var byStars = all.GroupBy(sticker => sticker.Stars).ToArray();
        var left = Random.Shared.NextDouble() * byStars.Sum(same => rules.Odds[same.Key - 1]);
        var chosen = (byStars.FirstOrDefault(same => (left -= rules.Odds[same.Key - 1]) < 0) ?? byStars[^1]).ToArray();
        return chosen[Random.Shared.Next(chosen.Length)];
    }
}
