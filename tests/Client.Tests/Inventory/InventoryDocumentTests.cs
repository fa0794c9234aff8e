/*
 * Checks how the client's inventory, rentals and boosters read a documented login and which calls
 * they make in return. The lobby is set up from the document's sections named in the constructor,
 * and Differences must stay empty where the calls themselves are checked. Do runs one action to
 * its visible result, and Retell feeds in a changed login for cases the document doesn't show. The
 * state lives in singletons such as InventoryController.Instance, so steps within a test build on
 * each other and their order matters.
 */
namespace Duzu.Tests;

/// <summary>The player's things, as a server other than the game's own tells them.</summary>
public sealed class InventoryDocumentTests() : DocumentedLobby("Inventory", "Rentals", "Boosters")
{
    private static InventoryController Things => InventoryController.Instance;
    /// <summary>
    /// Looked up anew at each use, so a card reflects what the step before has changed.
    /// </summary>
    private static InventoryCardInfo Card(InventoryCardType type, string id) => Things.GetInventoryCardInfo(type, id)!;
    private static UserModel Me => UserController.GetCurrentUser()!;
    /// <summary>
    /// Rounded to whole hours, so the moments that pass during a test don't matter: 86390 seconds
    /// still count as 24.
    /// </summary>
    private static double Hours(string kind, string id) => Math.Round(RentItemController.Instance.SecondsLeft(kind, id) / 3600.0);
    /// <summary>
    /// Makes a new button at each access. The actions want one to work with, but which one makes no
    /// difference here.
    /// </summary>
    private static Button Any => Views.Read("<button/>").GetComponent<Button>()!;

    /// <summary>Does something with any button, and presses away whatever is asked or shown on the way.</summary>
    private void Do(Func<Button, Task> what, Func<bool> isDone)
    {
        // The task isn't awaited here, because it may be waiting for the very button that is
        // clicked two lines on. Where nothing is asked there is no such button, and the click
        // falls away.
        Log.Watch(what(Any));
        play.Advance(1);
        play.Find("PrimaryButton")?.GetComponent<Button>()!.Click();
        Await(isDone);
        // A popup left open would offer its button to the next call of Do.
        PopupController.Instance.HideAllActivePopups();
        play.Advance(1);
    }

    [Fact]
    public void What_the_player_has_is_known_and_every_call_is_as_described()
    {
        Assert.Equal((3, 65, 30), (Things.GetAssetLevel("dice", "1"), Things.FragmentProgress["dice"]["1"], Things.FragmentProgress["dice"]["12"]));
        Assert.Equal(["1", "21"], Things.PlayerEmojiDeck);
        Assert.Equal(4, Things.emojiDeckSlotCount);
        // The borrowed one goes before the player's own.
        Assert.Equal(("1", "19"), (Me.GetCurrentEquippedAsset(InventoryCardType.DICE), Me.GetCurrentEquippedAsset(InventoryCardType.FRAME)));
        // One day, two days and seven days, in hours.
        Assert.Equal((24, 48, 168), (Hours("dice", "31"), Hours("dice", "16"), Hours("trail", "2")));
        Await(() => PopupController.Instance.IsActive(POPUPS.RENT_ITEM_CONGO_POPUP));
        // The news of a loan is noted under type and id, here dice 16.
        Assert.Contains("dice_16", DuzuCache.RentNewsSeen.Keys);
        PopupController.Instance.HideAllActivePopups();
        // A maximum of -1 must not be read as a limit already reached.
        Assert.True(Things.fragmentOnStoreConfig.fragments["RARE"]["frame_7"] is { maxOpenCount: -1, isFragmentBuyLimitReached: false });

        Do(button => Things.OnEquipClicked(button, Card(InventoryCardType.DICE, "14")), () => Me.GetCurrentEquippedAsset(InventoryCardType.DICE) == "14");
        Do(button => Things.OnUpgradeAssetClicked(button, Card(InventoryCardType.DICE, "1")), () => Things.GetAssetLevel("dice", "1") == 4);
        // Level 4 took 60 of the 65 pieces. The coins left are the start for the purchase further
        // down.
        Assert.Equal((5, 46_750), (Things.FragmentProgress["dice"]["1"], Me.Coins));
        Do(button => Things.OnCompleteCollectibleClicked(button, Card(InventoryCardType.FRAME, "7")), () => Things.IsInventoryIdOwned("frame", "7"));
        Assert.Equal(130, Me.Cash);
        // Emoji 2 takes the place of 21, which turns the deck 1, 21 into 1, 2.
        Do(button => Things.OnEmojiReplace(button, "2", "21"), () => Things.PlayerEmojiDeck.SequenceEqual(["1", "2"]));
        // Nobody is sold more than they can use.
        Things.FragmentProgress["dice"]["12"] = 0;
        // A pack of 10 pieces for 450 coins: 46750 - 450 = 46300. Emptying the progress first
        // makes sure that the whole pack can be used.
        Do(button => Things.BuyFragments(button, Card(InventoryCardType.DICE, "12"), Things.fragmentOnStoreConfig.fragments["RARE"]["dice_12"]),
            () => Me.Coins == 46_300);
        // A day has 86400 seconds. The bound lies a little lower, as some have passed by the time
        // it is read.
        Do(button => Things.Rent(button, Card(InventoryCardType.DICE, "15")), () => RentItemController.Instance.SecondsLeft("dice", "15") > 86_000);
        Do(button => Things.OnPurchaseClicked(button, Card(InventoryCardType.DICE, "15")), () => Things.IsInventoryIdOwned("dice", "15"));

        Await(() => BoosterController.Instance.CanShowBooster);
        Do(button => BoosterController.Instance.BuyBooster(BoosterType.RecoverCoinBooster, button),
            () => BoosterController.Instance.GetCurrentBalance(BoosterType.RecoverCoinBooster) == 1);
        Do(button => BoosterController.Instance.ActivateBooster(BoosterType.RecoverCoinBooster, button),
            () => BoosterController.Instance.IsBoosterEffectActive(BoosterType.RecoverCoinBooster));
        // Comes last, so that it covers the calls of all the steps above.
        Assert.Empty(Differences);
    }

    /// <summary>Signs in once more, with something else in the login.</summary>
    private static void Retell(Action<JSONNode> change)
    {
        var user = Documents.Merge("login", ["User", "Boosters", "Rentals", "Inventory"])["user"].Copy();
        change(user);
        InventoryController.Instance.parseAndSetUpgradeInfo(user["assetUpgradeConfig"]);
        Things.OnLogin(new() { Node = user });
    }

    [Fact]
    public void No_thing_in_use_level_0_and_several_pawns_for_clips_are_understood()
    {
        // "-1" for the dice in use must lead to the default one, and level 0 must still count as
        // owned, not as missing.
        Retell(user =>
        {
            (user["questAssetUsed"]["dice"], user["questInventory"]["dice"]["14"]) = ("-1", 0);
            // Two pawns are on offer, 6 and 11. As 6 is owned already, the offer must pass on to
            // 11.
            user["newltvOffer"]["Pawn"] = JSONNode.Parse("""{ "6": { "MaxAdsCount": 5, "RentalTime": 1 }, "11": { "MaxAdsCount": 5, "RentalTime": 1 } }""");
        });
        Assert.Equal((InventoryCardState.EQUIPPED, true), (Card(InventoryCardType.DICE, "default").state, Things.IsInventoryIdOwned("dice", "14")));
        // The first is the player's already.
        Assert.Equal("11", Things.GetLtvRentCard(InventoryCardType.PAWN)?.assetId);
        var own = Things.GetOrders(InventoryCardType.PAWN).Select(card => card.IsOwned).ToArray();
        // True sorts before false in descending order, so this holds only if the owned pawns come
        // first.
        Assert.Equal(own.OrderDescending(), own);
    }

    [Fact]
    public void Where_pieces_arent_sold_by_need_the_price_is_that_of_all()
    {
        var offer = Things.fragmentOnStoreConfig.fragments["RARE"]["dice_12"];
        // One piece short of complete, which is where the two ways of selling differ most.
        Things.FragmentProgress["dice"]["12"] = Card(InventoryCardType.DICE, "12").MaxFragments - 1;
        (int, int) Sold() => Things.Sold(Card(InventoryCardType.DICE, "12"), offer) is var (count, price) ? (count, price.amount) : default;
        // The whole pack of 10 for 450 though one piece would do. Sold by need, it is 1 piece for
        // 450 / 10 = 45.
        Assert.Equal((10, 450), Sold());
        Things.fragmentOnStoreConfig.soldByNeed = true;
        Assert.Equal((1, 45), Sold());
    }

    [Fact]
    public void A_loan_that_ended_without_its_source_leads_nowhere()
    {
        PopupController.Instance.HideAllActivePopups();
        var popup = PopupController.Instance.CreateAndGetPopup(POPUPS.RENT_ITEM_EXPIRY_POPUP)!;
        // Only type and id are given, nothing about where the loan came from, so the button has no
        // place to lead to.
        popup.GetComponent<RentItemExpiryPopup>()!.Init(new() { assetType = "frame", assetId = "9" });
        PopupController.Instance.ShowPopup(popup);
        play.Advance(1);
        play.Tap(popup.FindDeep("checkNowButton")!);
        // Kept short, because the lobby may open popups of its own soon after.
        play.Advance(.2f);
        // Later the lobby goes on by itself.
        Assert.False(PopupController.Instance.IsAnyPopupActive());
    }

    [Fact]
    public void A_purchase_that_only_puts_a_trail_to_use_says_so()
    {
        PopupController.Instance.HideAllActivePopups();
        // The answer names a trail put to use and no other reward. It must still end in the popup
        // that also announces loans.
        ActionShowPayerGratificationReward.Run(new() { Node = JSONNode.Parse("""{ "payerGratificationEquipped": { "trail": "3" } }""") }, null);
        Await(() => PopupController.Instance.IsActive(POPUPS.RENT_ITEM_CONGO_POPUP));
        Assert.Contains("Thank you!", play.Texts);
    }

    [Fact]
    public void A_level_without_a_price_costs_only_the_pieces()
    {
        Retell(user => user["assetUpgradeConfig"].Remove("costInfo"));
        PopupController.Instance.HideAllActivePopups();
        // Called without Do, so no button is pressed: with no price to confirm, the task has to
        // finish by itself. Level 3 becomes 4.
        var upgraded = Things.OnUpgradeAssetClicked(Any, Card(InventoryCardType.DICE, "1"));
        Await(() => upgraded.IsCompleted);
        Assert.Equal(4, Things.GetAssetLevel("dice", "1"));
    }

    [Fact]
    public void What_clips_have_lent_stays_beside_other_loans_and_what_is_there_has_not_gone_back()
    {
        Retell(user =>
        {
            // Two frames from two sources: one lent for clips until five hours from now, one in
            // the list of loans with 7200000 milliseconds, or 2 hours. Neither may push out the
            // other.
            user["ltvRent"]["frame"]["frame_expiry"] = $"{Clock.UtcNow.AddHours(5):O}";
            user["rentItemData"]["rentedItems"]["frame"] = JSONNode.Parse("""{ "7": 7200000 }""");
        });
        Assert.Equal((5, 2), (Hours("frame", "19"), Hours("frame", "7")));
        // Reports the end of a loan and returns what the client makes of it. Frame 7 is still on
        // loan, so its notice is dropped and null comes back, while frame 9 is gone and is named.
        string? Ended(string frame)
        {
            RentItemController.Instance.OnUserLogin(new() { expiryMeta = new() { assetType = "frame", assetId = frame, promoSurfaceCount = 3 } });
            return RentItemController.Instance.Ended?.assetId;
        }
        Assert.Equal([null, "9"], new[] { "7", "9" }.Select(Ended));
        Assert.Contains(StoreSections.Rentals.GetCardsData(), card => card.Thing is { type: InventoryCardType.EMOJI, assetId: "36" });
    }

    [Fact]
    public void Whoever_borrows_something_again_hears_again_when_it_has_gone_back()
    {
        var loans = RentItemController.Instance;
        // Gives the same notice again and marks it as shown if it is taken up. That is why two
        // calls in a row, evaluated from left to right, give true and then false.
        bool IsTold()
        {
            loans.OnUserLogin(new() { expiryMeta = new() { assetType = "frame", assetId = "9", promoSurfaceCount = 1 } });
            if (loans.Ended is not { } ended) return false;
            RentItemController.OnEndShown(ended);
            return true;
        }
        Assert.Equal((true, false), (IsTold(), IsTold()));
        // A new loan of 60000 milliseconds is over after 60 seconds, so 61 are let pass. The
        // earlier mark must not silence this second end.
        loans.UpdateRentalTimeForAsset("frame", "9", 60_000);
        play.Advance(61);
        Assert.True(IsTold());
    }

    [Fact]
    public void After_the_pause_between_two_the_next_thing_is_lent_for_clips()
    {
        Retell(user =>
        {
            (user["ltvOffer"]["futureLtvDicePack"], user["ltvOffer"]["ltvDicePack"]) = (user["ltvOffer"]["ltvDicePack"], JSONNode.Object());
            // Changes the offer that was just moved to the future place, while the present one is
            // now empty.
            user["ltvOffer"]["futureLtvDicePack"]["assetId"] = "22";
            user["ltvOffer"]["futureLtvDicePack"]["offerExpiry"] = "2027-01-20T20:00:00Z";
            // The pause ends in a minute. Until then there is nothing to lend, and after 61
            // seconds dice 22 takes its turn.
            user["ltvRent"]["dice"]["dice_offer_expiry"] = $"{Clock.UtcNow.AddMinutes(1):O}";
        });
        Assert.Null(Things.GetLtvRentCard(InventoryCardType.DICE));
        play.Advance(61);
        Assert.Equal("22", Things.GetLtvRentCard(InventoryCardType.DICE)?.assetId);
    }

    [Fact]
    public void Packs_of_emojis_may_go_by_their_number_alone()
    {
        Retell(user =>
        {
            // The server says "5" where the card is called "emoji_pack_5", so the ids have to be
            // matched. The loan of pack 4 lasts 5000 milliseconds, enough to be running when it is
            // checked.
            user["questInventory"]["emojiPack"] = JSONNode.Parse("""{ "5": 1 }""");
            user["rentItemData"]["rentedItems"]["emojiPack"] = JSONNode.Parse("""{ "4": 5000 }""");
        });
        Assert.Equal((true, InventoryCardState.RENTED), (Card(InventoryCardType.EMOJIPACK, "emoji_pack_5").IsOwned, Card(InventoryCardType.EMOJIPACK, "emoji_pack_4").state));
    }

    [Fact]
    public void The_picture_of_a_pack_that_only_bundles_sell_is_fetched_too()
    {
        const string id = "emoji_pack_99";
        var packs = ConfigurationController.Instance.EmojiPackConfiguration.EmojiPackList;
        // Added to the shared configuration, hence the removal in the finally block: a failed
        // check would otherwise leave the pack to whatever runs next.
        packs[id] = new() { Id = id, assetBundleName = "pack-of-bundles", Version = 1 };
        try
        {
            AssetController.Instance.CheckAndDownloadEmojiPackAssets();
            Assert.True(AssetBundleManager.IsOnItsWay("pack-of-bundles"));
        }
        finally { packs.Remove(id); }
    }

    [Fact]
    public void A_level_without_a_look_of_its_own_looks_like_the_first()
    {
        // Level 2 is listed but names no bundle. Null tells the caller that there is no look for
        // it, whereas an entry with an empty name could be taken for a real one.
        var frames = Records.Read<FrameConfiguration>("""{ "Frames": [{ "Id": "8", "AssetBundleName": "frame-cog", "upgradeFrameAssetInfo": [{ "level": 2 }] }] }""");
        frames.Initialize();
        Assert.Null(frames.GetUpgradeAssetBundleInfoForLevel("8", 2));
        var dice = Records.Read<DiceConfiguration>("""{ "Dices": [{ "id": "8", "assetBundleName": "die", "upgradeDiceAssetInfo": [{ "level": 2 }] }] }""");
        Assert.Null(dice.GetUpgradeAssetBundleInfoForLevel(dice.Dices[0], 2));
    }

    [Fact]
    public void Whoever_goes_back_to_the_default_has_it_though_the_server_does_not_list_it()
    {
        Do(button => Things.OnEquipClicked(button, Card(InventoryCardType.TRAIL, "default")),
            () => Me.GetCurrentEquippedAsset(InventoryCardType.TRAIL) == "default");
        // The remembered choice must follow as well, not just the trail in use.
        Assert.Equal("default", Things.PrevInventoryAsset.trail);
    }
}
