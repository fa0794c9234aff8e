namespace Duzu.Backend.Bundles;

// Offers that the player has a reason for: an empty purse, a step that is near, a board that was somebody else's.
public sealed partial class BundlesFeature
{
    private const string Weekly = "weeklyEvents", State = "usual", FirstPurchase = "first";
    private static readonly string[] metaPlaces_ = ["collectionEvent", "miniEvents", "tokkaraPass", Weekly];

    /// <summary>When the popup of an event offers something.</summary>
    /// <param name="Missing">The most that a player may still lack to a milestone.</param>
    /// <param name="Milestones">The last milestone for which something is offered.</param>
    /// <param name="From">The first milestone for which something is offered.</param>
    /// <param name="LastHours">The hours before the event's end in which everybody is offered something.</param>
    private sealed record EventOffer(int Missing, int Milestones, int From = 1, double LastHours = 0);

    private sealed class EventOffers() : NamedRows<EventOffer>([], metaPlaces_);

    private readonly Content<EventOffers> events_ = content.Open<EventOffers>("metaOffers");

    public override void OnReceipt(ApiCall call, JSONNode receipt)
    {
        AddStore(call, receipt, "");
        receipt.AddPart(new OffersExtended { eligibleOfferMeta = FindSale(), walletTriggerOffer = FindTriggered(call.Player, isReceipt: true) });
    }

    public override void OnExtendedLogin(ApiCall call, JSONNode answer)
    {
        answer.AddPart(new OffersExtended
        {
            eligibleOfferMeta = FindSale(), walletTriggerOffer = FindTriggered(call.Player, isReceipt: false), fto = FindFirst(call.Player),
            metaOfferData = OffersOfEvents(events_.Always, call["meta_offer_version"]), slConfig = FindSmallPacks(call.Pid),
        });
        answer.AddPart(new EarlyPayerLogin { newPlayerEarlyRewardGrantConfig = EarlyPacksFor(call.Pid) });
        if (BoardOffers(call.Pid) is { Length: > 0 } boards) (answer["featureBundles"] = JSONNode.Object())[BoardSelector] = JSONNode.Array(boards);
    }

    /// <summary>The sale that runs: more coins or cash for the money.</summary>
    private EligibleOfferMeta? FindSale() => prices.CurrentSale is not var (currency, left) ? null
        : new()
        {
            EligibleOfferFeatures = [currency == "coins" ? "coin_store" : "cash_store"], LobbySalePromotion = true,
            EndTimeWarningValue = 3600, offerPackType = "/store/" + currency, offerEndTime = (long)left.TotalMilliseconds,
        };

    /// <summary>The sets of small packs, without those that the player has outgrown.</summary>
    private StarterLadderPackConfig? FindSmallPacks(string pid)
    {
        if (shelf_.For(pid).SmallPacks is not { } all) return null;
        var bought = orders.Of(pid).Sum(pack => pack.Count());
        var told = new StarterLadderPackConfig
        {
            minUserAgeForNotif = all.minUserAgeForNotif,
            packsConfig = all.packsConfig.Where(set => bought < set.Value.purchaseLimit).ToDictionary(),
        };
        told.version = DocumentVersion.Of(told);
        return told;
    }

    /// <summary>
    /// The offer for a player who has run out of coins or cash. They are told of it at once, and at later logins while they still lack some, as often
    /// as the offer may show itself.
    /// </summary>
    private WalletTriggerOfferData? FindTriggered(Player player, bool isReceipt)
    {
        var (state, bought) = (states.Read<BundleState>(player.Pid), orders.Of(player.Pid));
        var shelf = shelf_.For(player.Pid);
        foreach (var bundle in shelf.Bundles)
        {
            if (bundle.For is not { } audience || audience.CoinsBelow + audience.CashBelow == 0 || !IsFor(bundle, player, bought)) continue;
            if (player.Coins >= audience.CoinsBelow && player.Cash >= audience.CashBelow) continue;
            var isNew = Begin(bundle, state);
            var (since, frequency) = (state.offeredAt.GetValueOrDefault(bundle.Id), shelf.Frequencies?.GetValueOrDefault(bundle.Place));
            var (left, told) = (since + audience.Hours * ServerTime.Hour - Now, state.told.GetValueOrDefault(bundle.Id));
            if (left <= 0 || isReceipt && !isNew || told >= (frequency?.maxCount ?? 1) || bought[bundle.Id].Any(at => at >= since)) continue;
            state.told[bundle.Id] = told + 1;
            states.Save(state);
            return new()
            {
                popupFrequency = frequency, discountType = audience.CoinsBelow > 0 ? "coins" : "cash", bundleId = bundle.Id,
                offerType = WalletTriggerOfferData.Bundle, endTime = Text(At(since + audience.Hours * ServerTime.Hour)),
                activatedTime = since / 1000, overallDiscount = IapPack.PercentOff(bundle.Price, bundle.Worth(prices, items.Having(player.Pid))),
                timeLeft = left,
            };
        }
        return null;
    }

    /// <summary>The offer for whoever has never paid: they get more with their first pack.</summary>
    private FirstTimeOfferData? FindFirst(Player player)
    {
        // Newcomers play their first games in peace.
        const int days = 14, gamesBefore = 3;
        var ends = player.CreatedAt + days * ServerTime.Day;
        if (Now >= ends || player.GamesPlayed < gamesBefore || orders.Of(player.Pid).Count > 0
            || shelf_.For(player.Pid).Frequencies?.GetValueOrDefault(DiscountInfo.First) is not { } frequency)
            return null;
        return prices.MoreAtFirst == 0 ? null : new()
        {
            popupFrequency = frequency, discountType = "coins", offerType = "lt", endTime = Text(At(ends)),
            activatedTime = player.CreatedAt / 1000, overallDiscount = prices.MoreAtFirst, timeLeft = ends - Now, url = "/store/coins",
        };
    }

    /// <param name="known">The version of the document that the client has.</param>
    private static MetaOfferData OffersOfEvents(Dictionary<string, EventOffer> events, string known)
    {
        var document = new MetaOffersDocument
        {
            features = events.ToDictionary(one => one.Key, one => new Dictionary<string, MetaOffersDocument.FeatureConfig>
            {
                [State] = new() { offer_trigger_conditions = [.. Conditions(one.Key, one.Value)],
                    CTA = new() { price = new() { mode = "final_with_strike" } } },
            }),
        };
        document.version = DocumentVersion.Of(document);
        return new() { metaOfferState = events.Keys.ToDictionary(name => name, _ => State), metaOfferData = document.version == known ? null : document };
    }

    private static IEnumerable<MetaOffersDocument.Condition> Conditions(string name, EventOffer offer)
    {
        var (isWeekly, last) = (name == Weekly, (long)(offer.LastHours * 3600));
        for (var milestone = offer.From; milestone <= offer.Milestones; milestone++)
            yield return isWeekly
                ? new() { type = "remaining_tasks_in_day", targetDay = milestone, maxRemainingTasks = offer.Missing }
                : new() { type = "progress_remaining", targetMilestone = milestone, maxProgressRemaining = offer.Missing };
        if (last > 0) yield return new() { type = isWeekly ? "event_time_remaining" : "time_remaining", maxEventTimeRemainingSec = last };
    }

    /// <summary>What newcomers are offered for some days; null when that time is over, or the player has it.</summary>
    private StarterPackLogin? FindStarter(string pid)
    {
        var offered = For(shelf_.For(pid), pid, bundle => bundle.Place == Starter);
        if (Array.Find(offered, offer => offer.Pack.IsAvailable(offer.Meta)) is not { } offer) return null;
        var (pack, has, granted) = (offer.Pack, items.Having(pid), new Dictionary<string, string>());
        foreach (var item in offer.Bundle.Items.Select(item => BundleItems.Of([item.For(has)])).Where(item => item.Type != "noAdsPack"))
        {
            var kind = item.Type == "coins" ? "chips" : item.Type;
            // Money also comes in the place of what the player has.
            granted[kind] = item.GetId() is { Length: > 0 } id ? id : $"{item.Quantity + JSONNode.ParseOrNone(granted.GetValueOrDefault(kind, "")).Int}";
        }
        var quiet = pack.configItems_.Find(item => item.Type == "noAdsPack");
        return new()
        {
            canShowStarterPackPopup = true, startPackTimeLeft = (long)(pack.Ends!.Value - ServerTime.Now.UtcDateTime).TotalSeconds,
            starterPack = new()
            {
                type = Starter, purchase_type = "money", Pkg_Id = pack.PackageId, product_name = pack.TitleText,
                Price = [pack.FinalPriceInr, pack.FinalPriceDollar], CrossPrice = [pack.ActualPriceInr, pack.ActualPriceDollar],
                NoAds = quiet != null, NoAdsTimer = quiet?.Param("days").Int ?? 0, GrantItems = granted,
            },
        };
    }

    /// <summary>Packs for whoever hasn't paid yet, and for everybody who lacks coins or cash.</summary>
    private EarlyPayerPacks EarlyPacksFor(string pid)
    {
        var shelf = shelf_.For(pid);
        var offered = For(shelf, pid, bundle => smallPlaces_.Contains(bundle.Place));
        var smallest = offered.ToLookup(offer => offer.Bundle.Place);
        var isNewcomer = smallest.Contains(EppIapPack.Epp);
        return new()
        {
            isEligibleForNewPacks = isNewcomer,
            // At tables the pack is offered only once the newcomers' own offers, which last some days, are over.
            clientNudgeConfig = isNewcomer && For(shelf, pid, bundle => bundle.Place is Starter or FirstPurchase).Length == 0
                ? JSONNode.Parse($$"""{ "pkgId": "{{smallest[EppIapPack.Epp].Take(3).Last().Bundle.Id}}" }""")
                : null,
            config = new()
            {
                iap_reward_config = new() { Packs = [.. offered.Select(offer => new ClientIAPRewards
                {
                    packageId_ = offer.Bundle.Id, Rewards = [.. offer.Bundle.Items.Select(item => item[0].ToNode())],
                })] },
                iapConfigList =
                [
                    new()
                    {
                        // Who has paid is only offered what they lack.
                        session_frequency = 1, life_time_frequency = isNewcomer ? 12 : 0,
                        packs = [.. offered.Select(offer => new EppIapPack
                        {
                            pkgId = offer.Bundle.Id, purchaseType = offer.Bundle.Place, title = offer.Bundle.Title,
                            prices = [offer.Pack.FinalPriceInr, offer.Pack.FinalPriceDollar],
                            offerPercent = MoreThan(offer.Bundle, smallest[offer.Bundle.Place].First().Bundle) is > 0 and var percent ? $"{percent}" : "",
                        })],
                    },
                ],
            },
        };

        // How much more there is in it for the money.
        int MoreThan(Bundle bundle, Bundle small) =>
            (int)(100 * (bundle.Worth(prices, _ => false) / bundle.Price / (small.Worth(prices, _ => false) / small.Price) - 1));
    }

    /// <summary>Begins an offer that needs an occasion, such as few coins. False when it's too early to repeat it.</summary>
    private bool Begin(Bundle bundle, BundleState state)
    {
        if (Now - state.offeredAt.GetValueOrDefault(bundle.Id) < bundle.For!.EveryDays * ServerTime.Day) return false;
        state.offeredAt[bundle.Id] = Now;
        state.told.Remove(bundle.Id);
        states.Save(state);
        return true;
    }

    public override void OnGameFinished(GameResult result)
    {
        if (result.Board.Length > 0) BeginBoard(result.Pid, result.Board);
    }

    private void BeginBoard(string pid, string board)
    {
        foreach (var bundle in shelf_.For(pid).Bundles.Where(bundle => bundle.For?.Board == board)) Begin(bundle, states.Read<BundleState>(pid));
    }

    /// <summary>Begins to offer a board, and returns the offer; null when the board isn't to be had.</summary>
    private JSONNode? OfferBoard(string pid, string board) => database.Change(() =>
    {
        BeginBoard(pid, board);
        return BoardOffers(pid, board).FirstOrDefault();
    });

    /// <summary>The boards that the player has played on, and can have now; the last one first.</summary>
    private JSONNode[] BoardOffers(string pid, string? only = null)
    {
        var (state, bought) = (states.Read<BundleState>(pid), orders.Of(pid));
        bool IsOn(Bundle bundle) =>
            bundle.For is { Board.Length: > 0 } board && (only == null || board.Board == only) && state.offeredAt.GetValueOrDefault(bundle.Id) is var since
                && since + board.Hours * ServerTime.Hour > Now && !bought[bundle.Id].Any(at => at >= since);
        return [.. For(shelf_.For(pid), pid, IsOn).OrderByDescending(offer => state.offeredAt[offer.Bundle.Id]).Select(Whole)];
    }

    /// <summary>An offer as a single node: the bundle, and how it stands for the player.</summary>
    private static JSONNode Whole(Offered offer)
    {
        var whole = Records.ToNode(offer.Pack);
        whole.AddPart(offer.Meta);
        return whole;
    }

    public override TableFeature? JoinTable(TableKind kind) => kind.IsTutorial ? null : new AtTable(this);

    /// <summary>Tells players at the end of a game of the board that they have played on.</summary>
    private sealed class AtTable(BundlesFeature bundles) : TableFeature
    {
        private const string Key = "igbs", Board = "board";

        /// <summary>The board that each player sees in this game.</summary>
        private readonly Dictionary<string, string> boards_ = [];

        /// <summary>Offers the board of the present game at once to a player who selects it.</summary>
        public override void Hear(string pid, PlayerAction action, JSONNode said)
        {
            if (action != PlayerAction.AssetSelect || said["ASN"].Text != Board
                || boards_.GetValueOrDefault(pid) is not { Length: > 0 } board || board != said["ASV"].Text)
                return;
            if (bundles.OfferBoard(pid, board) is { } offer) Tell(pid, new AssetSelectAckPacket { Pid = pid, Bundle = offer });
        }

        public override void Complete(string pid, InGamePacket packet)
        {
            if (packet is GameStatePacket { PlayerInfoMap: { } people }
                && people.Values.FirstOrDefault(person => person.pid == pid)?.assetOverrides?.GetValueOrDefault(Board) is { } chosen)
                boards_[pid] = chosen.AssetIdFor(pid);
            if (packet is GameEndPacket && bundles.BoardOffers(pid) is [var last, ..]) (packet.FeatureData ??= JSONNode.Object())[Key] = last;
        }
    }
}
