/*
 * Plays the inventory as a player would, against a backend the tests can change, restart or cut
 * off, and checks what is shown, owned, in use and paid. A test usually changes the database,
 * calls FetchReceipt so that the client learns of it, opens the inventory or a preview window,
 * taps, and awaits the outcome. InventoryController and Player tell what the client believes,
 * while the services tell what the server holds. A change without FetchReceipt leaves the client
 * with old figures, and some tests want just that. Answers are lost, refused or held back to show
 * that nobody pays twice and nothing bought disappears.
 */
using Duzu.Backend.Inventory;

namespace Duzu.Tests;

/// <summary>
/// The sums rest on a player who begins with 5000 coins and 50 cash, on dice 4 (Warm loaf) costing
/// 1800 coins, and on a day's loan costing 600 below level 10. Whoever changes the shipped prices
/// or the starting purse has to work out the expected figures here again.
/// </summary>
public sealed class InventoryTests : OnlineLobby
{
    /// <summary>
    /// DICE needs no second tap because the window is expected to open on the dice. Any other kind
    /// is the name of the tab to tap.
    /// </summary>
    private void Open(string kind = "DICE")
    {
        Tap("inventory");
        if (kind != "DICE") Tap(kind);
    }

    /// <summary>
    /// The half second gives the list time to follow the typed text. Callers look at the texts or
    /// tap a card straight afterwards.
    /// </summary>
    private void Search(string name)
    {
        Tap("m_searchInput");
        play.Type(name);
        play.Advance(.5);
    }

    /// <summary>
    /// What the client believes the player has, which may lag behind the server until an answer or
    /// a receipt comes.
    /// </summary>
    private static (long Coins, long Cash) Purse => (Player.Coins, Player.Cash);

    /// <summary>
    /// Each row types something that differs from the stored name. German leaves out the soft
    /// hyphen and the capital, French the accent and the capital. Arabic has a bare alef for the
    /// one with a madda and a ha for the ta marbuta, and stops in the middle of the second word.
    /// </summary>
    [Theory]
    [InlineData(Languages.GERMAN, "blechrob", "Blech\u00adroboter")]
    [InlineData(Languages.FRENCH, "geode", "Géode")]
    [InlineData(Languages.ARABIC, "اله الس", "آلة الساعة")]
    public void Things_are_found_as_people_type_them(Languages language, string typed, string name)
    {
        LanguageManager.Instance.ChangeLanguage(language);
        Open();
        Search(typed);
        Assert.Contains(name, play.Texts);
        // The language is set on a shared instance, and other tests look for English names such as
        // Warm loaf.
        LanguageManager.Instance.ChangeLanguage(Languages.ENGLISH);
    }

    [Fact]
    public void Two_taps_and_a_lost_answer_buy_once_and_it_stays_in_use()
    {
        Open();
        Search("warm");
        // Only two names are let through the filter, so equality means that Warm loaf is listed
        // exactly once and that Royal, which doesn't match, is gone.
        Assert.Equal(["Warm loaf"], play.Texts.Where(text => text == "Warm loaf" || text == "Royal"));
        Lose("/inventory/purchase");
        Tap("Act");
        // The place is noted before the first tap, so that the second one lands on the same spot
        // even if the button has gone by then.
        var buy = play.Find("PrimaryButton")!.Frame.Position;
        play.Tap(buy);
        play.Tap(buy);
        Await(() => InventoryController.Instance.IsInventoryIdOwned("dice", "4"));
        // One payment: 5000 - 1800 = 3200. A second one would have left 1400.
        Assert.Equal((3200, 50), Purse);
        // It's celebrated first.
        Await(() => IsShown(POPUPS.NEW_STORE_REWARD_POPUP));
        play.Advance(2);
        Tap("CollectButton");
        // And can be played with at once.
        Await(() => IsShown(POPUPS.ASSET_PREVIEW_POPUP));
        play.Advance(1);
        play.Tap(PopupController.Instance.GetPopup(POPUPS.ASSET_PREVIEW_POPUP, true)!.FindDeep("EquipButton")!);
        Await(() => Player.GetCurrentEquippedAsset(InventoryCardType.DICE) == "4");
        // After a restart only what was stored is left, so the receipt shows that both the payment
        // and the die were kept.
        RestartBackend();
        FetchReceipt();
        Assert.Equal((3200, true), (Player.Coins, InventoryController.Instance.IsInventoryIdOwned("dice", "4")));
    }

    /// <summary>The answer was lost, or the level was bought on another device before.</summary>
    [Fact]
    public void Nobody_pays_for_a_level_that_looks_like_the_one_before()
    {
        // OfType drops the catalogue items for which the client has no card, and cards with a
        // single level have nothing to compare.
        var better = Catalogue.Shipped.All.Select(item => InventoryController.Instance.FindCard($"{item.Kind}_{item.Id}")).OfType<InventoryCardInfo>()
            .Where(card => card.MaxLevel > 1).ToArray();
        // Assert.All is content with an empty list, so without this line the test would pass if no
        // card had levels.
        Assert.NotEmpty(better);
        // Each level from 1 to MaxLevel must look different from the others. With three levels
        // that look like A, B and B, Distinct leaves two, and 2 is not 3.
        Assert.All(better, card => Assert.Equal(card.MaxLevel, Enumerable.Range(1, card.MaxLevel).Select(card.LookAt).Distinct().Count()));
    }

    /// <summary>
    /// Two ways to own a die without a good answer. With isLost the server sells it but its answers
    /// don't get through. Otherwise the die is already in the database, unknown to the client, and
    /// the purchase is refused as BOUGHT_ALREADY. In both the die must turn up as owned.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void What_is_the_players_already_is_there_at_once_although_no_answer_says_so(bool isLost)
    {
        Open();
        Search("warm");
        if (isLost) Lose("/inventory/purchase", 99);
        else
        {
            var die = Catalogue.Shipped.All.First(item => item is { Kind: "dice", Id: "4" });
            // No FetchReceipt follows, so the client still offers the die for sale.
            backend.Database.Change(() => { Service<Items>().Add(Player.Pid, die); });
            Refuse("/inventory/purchase", "BOUGHT_ALREADY");
        }
        Tap("Act");
        Tap("PrimaryButton");
        Await(() => InventoryController.Instance.IsInventoryIdOwned("dice", "4"));
        stage.Advance(1);
        // The lost purchase did take place and is paid once, 5000 - 1800 = 3200. The refused one
        // costs nothing, as the die was given and not bought.
        Assert.Equal((isLost ? 3200 : 5000, 50), Purse);
        Assert.Contains(LanguageManager.Instance.GetText(isLost ? "LIVESERVER_CONNECTION_ISSUE_TEXT" : "SOMETHING_WENT_WRONG"), play.Texts);
    }

    [Fact]
    public void The_pieces_come_together_on_the_card_of_the_thing_that_they_become()
    {
        var item = Catalogue.Shipped.All.First(item => item.Kind == "dice" && item.Price.purchaseWithNew == PurchaseType.FRAGMENTS);
        // Exactly as many pieces as the price asks for, so that the card can be turned into the
        // thing with one tap.
        backend.Database.Change(() => Service<Items>().AddFragments(Player.Pid, item, item.Price.amount));
        FetchReceipt();
        ActionShowInventoryPopup.Create(InventoryCardType.DICE, InventoryAssetCategory.CHEST).RunAction();
        stage.Advance(1);
        var name = LanguageManager.Instance.GetText(InventoryController.Instance.GetInventoryCardInfo(InventoryCardType.DICE, item.Id)!.Item.Title);
        // A function and not a variable, because the card is looked up again after the tap, when
        // the list may have been built anew. It's recognised by the translated title on one of its
        // labels.
        InventoryCardV2 Card() => PopupController.Instance.GetPopup(POPUPS.INVENTORY_POPUP_V2, true)!.GetComponentsInChildren<InventoryCardV2>()
            .First(card => card.Object.GetComponentsInChildren<Label>().Any(label => label.Text == name));
        play.Tap(Card().Object.FindDeep("Act")!);
        Await(() => InventoryController.Instance.IsInventoryIdOwned("dice", item.Id));
        // Short enough to catch the animation while it still runs. A longer wait could find the
        // animator in another state.
        stage.Advance(.2);
        Assert.Equal("Convert", Card().Object.FindDeep("CardConvertAnimation")!.GetComponent<Animator>()!.State);
        Await(() => IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
    }

    [Fact]
    public void A_board_that_was_bought_can_be_played_on_at_once()
    {
        // Coins enough for the board found below, whichever comes first in the list.
        Service<Database>().Change(() => Service<Purses>().Add(Player.Pid, "test", coins: 200_000));
        FetchReceipt();
        Open("BOARD");
        var board = InventoryController.Instance.GetOrders(InventoryCardType.BOARD)
            .Find(card => card is { state: InventoryCardState.PURCHASE_MONEY, Item.purchaseInfo.purchaseWithNew: PurchaseType.COINS })!;
        // The search narrows the list to this board, so that the tap on Act meets its button and
        // not that of another card.
        Search(LanguageManager.Instance.GetText(board.Item.Title));
        Tap("Act");
        Tap("PrimaryButton");
        Await(() => IsShown(POPUPS.BOARD_REWARD_POPUP));
        play.Advance(3);
        play.Tap(PopupController.Instance.GetPopup(POPUPS.BOARD_REWARD_POPUP, true)!.FindDeep("EquipButton")!);
        // Both must hold: the board is in use, and its reward window has closed by itself after
        // the tap.
        Await(() => Player.GetCurrentEquippedAsset(InventoryCardType.BOARD) == board.assetId && !IsShown(POPUPS.BOARD_REWARD_POPUP));
    }

    /// <summary>On a slow line the player begins a game before the answer to the purchase has come.</summary>
    [Theory]
    [InlineData(InventoryCardType.DICE, "4"), InlineData(InventoryCardType.BOARD, "9")]
    public void What_was_bought_before_a_game_began_is_seen_after_it(InventoryCardType type, string id)
    {
        // Dice and boards are celebrated in different windows. Both are listed so that one check
        // serves both rows.
        int[] thanks = [POPUPS.NEW_STORE_REWARD_POPUP, POPUPS.BOARD_REWARD_POPUP];
        Service<Database>().Change(() => Service<Purses>().Add(Player.Pid, "test", coins: 200_000, cash: 1000));
        FetchReceipt();
        ActionShowAssetPreviewPopup.Create(type, id).RunAction();
        Await(() => IsShown(POPUPS.ASSET_PREVIEW_POPUP));
        stage.Advance(1);
        Tap("BuyButton");
        // The answer is held back from here on. IsGiven tells that the server has dealt with the
        // purchase, and Arrive hands the answer to the client, so the game can begin between the
        // two.
        var answer = Delay("/inventory/purchase");
        play.Tap("PrimaryButton");
        Await(() => answer.IsGiven);
        GameController.Instance.TryLocalRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 1, 1, ConstantsDuzu.GameColorOrder[0]);
        Await(() => SceneController.Instance.IsInGame() && GameController.Instance.IsActive());
        // What they ask for there is another matter.
        var other = InventoryController.Instance.GetInventoryCardInfo(InventoryCardType.DICE, "1")!;
        // Taking dice 1 into use has to complete while the purchase is still unanswered. If
        // requests waited for one another, the next line would never be satisfied.
        var equipped = InventoryController.Instance.OnEquipClicked(stage.Scenes.FindComponents<Button>().First(), other);
        Await(() => equipped.IsCompleted);
        answer.Arrive();
        Await(() => InventoryController.Instance.IsInventoryIdOwned(InventoryController.GetTypeString(type), id));
        stage.Advance(2);
        // The thing is owned by now, but two seconds of play must pass without a reward window
        // over the board. It comes only after the game has been left.
        Assert.DoesNotContain(thanks, IsShown);
        GameController.Instance.ManualUserLeaveGame();
        Await(() => Array.Exists(thanks, IsShown));
    }

    [Fact]
    public void Who_has_spent_the_money_in_another_window_is_told_and_keeps_what_they_had()
    {
        Open();
        Search("warm");
        // Spent on the server only. The client still shows 5000 coins and lets the player try,
        // though 1000 are left and the die costs 1800.
        Service<Database>().Change(() => Service<Purses>().Spend(Player.Pid, "test", coins: 4000));
        Tap("Act");
        play.Tap("PrimaryButton");
        Await(() => play.Texts.Contains(LanguageManager.Instance.GetText("INSUF_COIN_TOKEN")));
        play.Advance(1);
        // The refusal also corrects the client's figure to 1000, and nothing is taken from it for
        // the die.
        Assert.Equal((1000, false), (Player.Coins, InventoryController.Instance.IsInventoryIdOwned("dice", "4")));
        // The button waits for another try.
        Assert.True(play.Find("Act")!.GetComponent<Button>()!.Interactable);
    }

    [Fact]
    public void What_came_while_the_player_was_away_has_a_mark_until_it_has_been_looked_at()
    {
        // The dot belongs to the whole kind and the marks to single cards, and they go out at
        // different times: the dot when the tab is opened, a mark when that card has been looked
        // at. Asking is not without effect, since it can rewrite the cached record, as is checked
        // further down.
        static (bool HasDot, int Marked) News() =>
            (InventoryController.Instance.canShowRedDot(InventoryCardType.FRAME), InventoryController.Instance.GetOrders(InventoryCardType.FRAME)
                .Count(card => card.isNew));
        Assert.Equal((false, 0), News());
        Service<Database>().Change(() => Service<Items>().Add(Player.Pid, Catalogue.Shipped.Find("frame", "6")!));
        FetchReceipt();
        Assert.Equal((true, 1), News());
        Open("FRAME");
        Assert.Equal((false, 1), News());
        // What was lent and has gone is no news; what comes after it is.
        var key = $"tw:t:frame_inventory{Player.Pid}";
        var seen = DuzuCacheReaderWriter.Instance.GetStringFromCache(key);
        // Puts another first character into the cached record of what has been seen; the record
        // must not be empty for this. The next call of News has to leave the dot off and write the
        // former record back, which the two checks after it confirm.
        DuzuCacheReaderWriter.Instance.SaveStringToCache(key, "9" + seen[1..]);
        Assert.Equal((false, 1), News());
        Assert.Equal(seen, DuzuCacheReaderWriter.Instance.GetStringFromCache(key));
        Search(LanguageManager.Instance.GetText(InventoryController.Instance.GetAssetInfo("frame", "6")!.Title));
        play.Tap("m_itemImage");
        play.Advance(1);
        Assert.Equal((false, 0), News());
    }

    [Fact]
    public void An_emoji_of_the_players_own_comes_to_hand_in_the_place_that_was_tapped()
    {
        Service<Database>().Change(() => Service<Items>().Add(Player.Pid, Catalogue.Shipped.Find("emojiPack", "2")!));
        FetchReceipt();
        Open("EMOJIPACK");
        // The deck as it is before anything is chosen, to compare with later. The new pack is
        // owned but none of its emojis is in the hand yet.
        var before = InventoryController.Instance.PlayerEmojiDeck;
        // One further down may lie below the window's edge.
        void TapTopmost()
        {
            var buttons = PopupController.Instance.GetPopup(POPUPS.INVENTORY_POPUP_V2, true)!.GetComponentsInChildren<Button>()
                .Where(button => button.Object.Name == "Act");
            // Y grows upwards, so the greatest Y is the button nearest the top.
            play.Tap(buttons.MaxBy(button => button.Frame.Position.Y)!.Object);
            play.Advance(1);
        }
        // Back means no, and the popup stays.
        TapTopmost();
        play.Press(Key.Escape);
        // Escape has closed only the choice of a place. The inventory beneath it is still open.
        Assert.Equal((true, null), (IsShown(POPUPS.INVENTORY_POPUP_V2), play.Find("m_emojiInventoryV2")));
        TapTopmost();
        Tap("EmptyDeckCard");
        Await(() => !InventoryController.Instance.PlayerEmojiDeck.SequenceEqual(before));
        // It was a free one.
        Assert.Equal(before, InventoryController.Instance.PlayerEmojiDeck.SkipLast(1));
        Assert.Contains(InventoryController.Instance.PlayerEmojiDeck[^1], Catalogue.Shipped.Find("emojiPack", "2")!.Emojis);
        // Otherwise a tap on one of them shows it.
        play.Advance(2);
        // Cards without a view name are passed over, as there would be nothing to preview.
        play.Tap(PopupController.Instance.GetPopup(POPUPS.INVENTORY_POPUP_V2, true)!.GetComponentsInChildren<InventoryCard>()
            .First(card => card.GetViewName().Length > 0).Object);
        Await(() => IsShown(POPUPS.ASSET_PREVIEW_POPUP));
    }

    [Fact]
    public void A_borrowed_thing_is_in_use_until_it_goes_back()
    {
        // A die that clips would lend is left out, so that the button offers a loan for coins.
        var die = RentItemController.Rentable.First(card => card.type == InventoryCardType.DICE && InventoryController.Instance.LoanForClips(card) == null);
        ActionShowAssetPreviewPopup.Create(die.type, die.assetId).RunAction();
        Await(() => IsShown(POPUPS.ASSET_PREVIEW_POPUP));
        stage.Advance(1);
        Tap("RentButton");
        Assert.Equal("Borrow for 1d", play.Text("PrimaryButton"));
        Tap("PrimaryButton");
        Await(() => IsShown(POPUPS.RENT_ITEM_CONGO_POPUP));
        stage.Advance(1);
        Tap("EquipButton");
        Await(() => Player.GetCurrentEquippedAsset(InventoryCardType.DICE) == die.assetId);
        // A loan for a day costs 600 coins: 5000 - 600 = 4400.
        Assert.Equal(4400, Player.Coins);

        PopupController.Instance.HideAllActivePopups();
        // Moves the end of each loan to a minute ago in the database itself, so the loan is over
        // without a day having to pass. The client hears of it through the receipt and must take
        // the die out of use.
        Service<Database>().Change(() => Service<Database>()
            .Execute("UPDATE rentals SET until = $ago", ("$ago", Calendar.Now.ToUnixTimeMilliseconds() - 60_000)));
        FetchReceipt();
        Assert.Equal("", Player.GetCurrentEquippedAsset(InventoryCardType.DICE));
    }

    /// <summary>Takes a thing into use from its window.</summary>
    private LateAnswer UseOnASlowLine()
    {
        // The server has taken dice 1 into use when this returns, but the client doesn't know it
        // until the caller lets the returned answer arrive. The preview window is still open, so
        // callers can go on in it first.
        backend.Database.Change(() => Service<Items>().Add(Player.Pid, Catalogue.Shipped.Find("dice", "1")!));
        FetchReceipt();
        ActionShowAssetPreviewPopup.Create(InventoryCardType.DICE, "1").RunAction();
        Await(() => IsShown(POPUPS.ASSET_PREVIEW_POPUP));
        stage.Advance(1);
        var late = Delay("/user/changeQuestAsset");
        play.Tap("EquipButton");
        Await(() => late.IsGiven);
        return late;
    }

    [Fact]
    public void Who_has_gone_on_to_the_next_thing_before_one_is_in_use_still_sees_that()
    {
        var late = UseOnASlowLine();
        // Goes on to the next thing in the same window. The late answer for the first one must not
        // close it.
        play.Press(Key.Right);
        late.Arrive();
        Await(() => Player.GetCurrentEquippedAsset(InventoryCardType.DICE) == "1");
        stage.Advance(1);
        Assert.True(IsShown(POPUPS.ASSET_PREVIEW_POPUP));
    }

    [Fact]
    public void What_was_bought_while_another_thing_came_into_use_stays_although_that_answer_knows_nothing_of_it()
    {
        // This answer was made before the purchase below, so it can't mention dice 4. Were the
        // client to take it for the whole truth, the new die would vanish when it arrives.
        var late = UseOnASlowLine();
        Log.Watch(InventoryController.Instance.OnPurchaseClicked(AnyButton, InventoryController.Instance.FindCard("dice_4")!));
        stage.Advance(1);
        Tap("PrimaryButton");
        Await(() => InventoryController.Instance.IsInventoryIdOwned("dice", "4"));
        CollectPurchase();
        late.Arrive();
        Await(() => Player.GetCurrentEquippedAsset(InventoryCardType.DICE) == "1");
        // Whatever the late answer has set off must be finished too, or the last check might come
        // too early to notice a loss.
        Await(AllIsAnswered);
        Assert.True(InventoryController.Instance.IsInventoryIdOwned("dice", "4"));
    }

    [Fact]
    public void A_borrowed_thing_in_use_that_is_bought_stays_there_for_good()
    {
        var die = Catalogue.Shipped.Find("dice", "23")!;
        Service<Database>().Change(() =>
        {
            Service<Purses>().Add(Player.Pid, "test", coins: 200_000, cash: 1000);
            // Lent for 60,000 ms. The step of 61 seconds further down goes just past that end,
            // when a die that was only borrowed would be taken away.
            Service<Items>().Rent(Player.Pid, die, 60_000, RentSource.Reward);
            Service<Items>().Equip(Player.Pid, die);
        });
        FetchReceipt();
        Assert.Equal("23", Player.GetCurrentEquippedAsset(InventoryCardType.DICE));
        ActionShowAssetPreviewPopup.Create(InventoryCardType.DICE, "23").RunAction();
        Await(() => IsShown(POPUPS.ASSET_PREVIEW_POPUP));
        stage.Advance(1);
        Tap("BuyButton");
        Tap("PrimaryButton");
        Await(() => InventoryController.Instance.IsInventoryIdOwned("dice", "23"));
        stage.Step(61);
        stage.Advance(1);
        Assert.Equal("23", Player.GetCurrentEquippedAsset(InventoryCardType.DICE));
        // It hasn't gone back.
        DuzuCache.RentItemExpiryDetails = "dice_23_0_1_Store";
        Assert.Null(RentItemController.Instance.Ended);
    }

    [Fact]
    public void Borrowed_emojis_leave_the_players_hand_when_their_time_is_over()
    {
        var pack = Catalogue.Shipped.Find("emojiPack", "5")!;
        var before = InventoryController.Instance.PlayerEmojiDeck;
        Service<Database>().Change(() =>
        {
            Service<Items>().Rent(Player.Pid, pack, 60_000, RentSource.Reward);
            // Puts the borrowed emojis into the deck on the server. When the loan has run out, the
            // deck must be just what it was before, with no gaps left behind.
            Service<EmojiDecks>().Fill(Player.Pid, pack);
        });
        FetchReceipt();
        Assert.Contains(pack.Emojis[0], InventoryController.Instance.PlayerEmojiDeck);
        stage.Step(61);
        stage.Advance(1);
        Assert.Equal(before, InventoryController.Instance.PlayerEmojiDeck);
    }

    /// <summary>
    /// The three rows are a thing with some pieces, a borrowed one, and an owned one with pieces
    /// for its next level. Each brings other buttons, and all of them must fit.
    /// </summary>
    [Theory]
    [InlineData(false, false), InlineData(true, false), InlineData(false, true)]
    public void In_a_broad_window_all_that_can_be_done_has_room_below_the_thing(bool isBorrowed, bool isOwned)
    {
        stage.WidthFor = Engine.CanvasScaleController.ReferenceWidth;
        stage.Fit(new(1280, 720));
        Service<Database>().Change(() =>
        {
            foreach (var item in Catalogue.Shipped.All.Where(item => item is { IsFree: false, Kind: "dice" }))
            {
                // 86,000,000 ms is a little less than a day, far longer than the test takes, so no
                // loan ends on the way.
                if (isBorrowed) Service<Items>().Rent(Player.Pid, item, 86_000_000, RentSource.Reward);
                else Service<Items>().AddFragments(Player.Pid, item, 10);
                if (isOwned) Service<Items>().Add(Player.Pid, item);
            }
        });
        FetchReceipt();
        Open();
        var popup = PopupController.Instance.GetPopup(POPUPS.INVENTORY_POPUP_V2, true)!;
        var (details, actions) = (popup.FindDeep("Details")!.Frame, popup.FindDeep("Actions")!.Frame);
        Assert.All(InventoryController.Instance.GetOrders(InventoryCardType.DICE), card =>
        {
            // The first card's handler is called with each card in turn, which spares scrolling to
            // cards that lie outside the window.
            popup.GetComponentsInChildren<InventoryCardV2>().First().Pressed!(card);
            stage.Advance(.1);
            PopupController.Instance.HidePopup(POPUPS.ASSET_PREVIEW_POPUP);
            // The lower edge of the actions may lie at most 1 below that of the details. With
            // details from 100 to 400, actions that begin at 99 pass and those that begin at 98
            // fail.
            Assert.InRange(actions.WorldBounds.Y, details.WorldBounds.Y - 1, details.WorldBounds.Top);
        });
    }

    [Fact]
    public void A_new_day_brings_other_clips_and_loans_to_who_has_the_game_open()
    {
        // 36 hours, in seconds. Whatever the hour at the start, this goes past a midnight.
        var (inventory, left) = (InventoryController.Instance, 36 * 3600);
        Await(() => UserController.Instance.ExtendedUserDataFetchComplete);
        var lent = inventory.GetLtvRentCard(InventoryCardType.PAWN)!.assetId;
        inventory.DecreaseProgressLeft(inventory.GetInventoryCardInfo(InventoryCardType.DICE, "7")!, askedAt: null);
        // One of the three clips of the day has been used. Only a new day brings the number back
        // to 3.
        Assert.Equal(2, inventory.ClipsLeft);
        // The server's clock and the stage's are moved separately. The stage goes five seconds
        // further, so that what is due at the end of the time has come up.
        Backend.ServerTime.Ahead += TimeSpan.FromSeconds(left);
        stage.Step(left + 5);
        Await(() => inventory.ClipsLeft == 3 && inventory.GetLtvRentCard(InventoryCardType.PAWN)?.assetId is { } other && other != lent);
    }

    [Fact]
    public void What_clips_lent_is_over_once_also_when_nobody_looks()
    {
        Open();
        Await(() => play.Find("LtvOffer") != null);
        play.Press(Key.Escape);
        stage.Advance(1);
        stage.Step(48 * 3600);
        stage.Advance(5);
        // A new day is asked for, and tells what there is, too.
        Await(AllIsAnswered);
        var told = 0;
        // Counting begins only after the offer has ended and all is answered. An end that was
        // announced over and over would push the count past 1 within these five seconds.
        InventoryController.Instance.OnInventoryUpdate.Add(() => told++);
        stage.Advance(5);
        Assert.InRange(told, 0, 1);
    }

    [Fact]
    public void The_level_that_is_looked_at_keeps_its_mark()
    {
        Service<Database>().Change(() => Service<Items>().Add(Player.Pid, Catalogue.Shipped.Find("dice", "22")!));
        FetchReceipt();
        ActionShowAssetPreviewPopup.Create(InventoryCardType.DICE, "22").RunAction();
        Await(() => IsShown(POPUPS.ASSET_PREVIEW_POPUP));
        stage.Advance(1);
        var levels = PopupController.Instance.GetPopup(POPUPS.ASSET_PREVIEW_POPUP, true)!.GetComponentsInChildren<LevelTile>().ToArray();
        play.Tap(levels[1].Object);
        // Sorting the cards again must not throw the window back to another level: the second of
        // the three tiles stays on.
        InventoryController.Instance.RearrangeOrders();
        Assert.Equal([false, true, false], levels.Select(level => level.GetComponent<Toggle>()!.IsOn));
    }

    [Fact]
    public void Who_has_given_something_back_is_asked_a_day_later_whether_they_borrow_again()
    {
        WinGames(5);
        // Something is lent to them for a day.
        BeginAnew();
        // The loan lasted one day, so it ended a day and a half ago, which is long enough for the
        // question.
        Backend.ServerTime.Ahead = TimeSpan.FromDays(2.5);
        BeginAnew();
        // A game's receipt has nothing to say of it.
        FetchReceipt();
        Assert.True(RentItemController.Instance is { IsRenewal: true, ShouldPromote: true });
    }

    [Fact]
    public void The_lobby_goes_on_at_once_when_a_loan_ends_as_it_is_to_be_shown()
    {
        Service<Database>().Change(() => Service<Items>().Rent(Player.Pid, Catalogue.Shipped.Find("dice", "23")!, 60_000, RentSource.Reward));
        FetchReceipt();
        DuzuCache.RentFreeItem = "dice_23";
        // GetPopUp hands its result to a callback, and the lobby waits for that call.
        List<SceneObject?> shown = [];
        new RentItemLobbyAutoShow().GetPopUp(shown.Add);
        // Nothing has been handed over yet while the loan still runs. When it ends, the callback
        // must come exactly once and with null, meaning that there is nothing to show, or the
        // lobby would wait on.
        Assert.Empty(shown);
        stage.Step(61);
        Assert.Equal([null], shown);
    }

    [Fact]
    public void A_borrowed_trail_is_switched_off_also_where_no_list_has_the_default()
    {
        Service<Database>().Change(() => Service<Items>().Rent(Player.Pid, Catalogue.Shipped.Find("trail", "10")!, 90_000, RentSource.Reward));
        FetchReceipt();
        // Marks the explanation of the switch as seen. Otherwise it would lie over the window and
        // the switch couldn't be tapped.
        DuzuCache.trailToggleFtueSeen = true;
        var list = ConfigurationController.TileTrail.Config!.AssetInfo;
        // Takes the default trail out of the configuration itself, not out of a copy. That's why
        // the entry is kept in own and put back in the finally block, even when a check fails.
        Assert.True(list.Remove("default", out var own));
        try
        {
            Open("PAWN");
            foreach (var use in new[] { "10", "default" })
            {
                Tap("toggle");
                Await(() => Player.GetCurrentEquippedAsset(InventoryCardType.TRAIL) == use);
                play.Advance(.5);
            }
        }
        finally { list["default"] = own; }
    }

    /// <summary>
    /// Both rows go the same way except at the explanation, which is answered once with a tap and
    /// once with Tab and Enter.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_borrowed_trail_is_switched_off_and_on_beside_the_pawns(bool byKeys)
    {
        Service<Database>().Change(() => Service<Items>().Rent(Player.Pid, Catalogue.Shipped.Find("trail", "10")!, 90_000, RentSource.Reward));
        FetchReceipt();
        Open("PAWN");
        // The first time it's explained; a tap shows what a trail is, and only that can be tapped.
        Assert.ThrowsAny<Exception>(() => Tap("toggle"));
        if (byKeys)
        {
            play.Press(Key.Tab);
            play.Press(Key.Enter);
        }
        else Tap("_trailCutout");
        Await(() => IsShown(POPUPS.ASSET_PREVIEW_POPUP));
        play.Press(Key.Escape);
        play.Advance(1);
        Tap("previewButton");
        Await(() => IsShown(POPUPS.ASSET_PREVIEW_POPUP));
        // Only bundles have it: there is no price to tap.
        Assert.Null(play.Find("BuyButton"));
        play.Press(Key.Escape);
        play.Advance(1);
        foreach (var (use, state) in new[] { ("10", "On"), ("default", "Off") })
        {
            Tap("toggle");
            Await(() => Player.GetCurrentEquippedAsset(InventoryCardType.TRAIL) == use);
            play.Advance(.5);
            Assert.Contains(state, play.Texts);
        }
        // The default was chosen last. That choice must have been stored, and not just remembered
        // by the running server, though the loan still runs.
        RestartBackend();
        FetchReceipt();
        Assert.Equal("default", Player.GetCurrentEquippedAsset(InventoryCardType.TRAIL));
    }

    /// <summary>
    /// Switching off goes back to the trail that was in use before, here the owned 3, and not to
    /// the default.
    /// </summary>
    [Fact]
    public void Who_switches_a_borrowed_trail_off_has_their_own_again()
    {
        DuzuCache.trailToggleFtueSeen = true;
        Service<Database>().Change(() =>
        {
            Service<Items>().Add(Player.Pid, Catalogue.Shipped.Find("trail", "3")!);
            Service<Items>().Equip(Player.Pid, Catalogue.Shipped.Find("trail", "3")!);
            Service<Items>().Rent(Player.Pid, Catalogue.Shipped.Find("trail", "10")!, 90_000, RentSource.Reward);
        });
        FetchReceipt();
        Open("PAWN");
        foreach (var use in new[] { "10", "3" })
        {
            Tap("toggle");
            Await(() => Player.GetCurrentEquippedAsset(InventoryCardType.TRAIL) == use);
            play.Advance(.5);
            // In use or not, it has its hourglass.
            Assert.True(InventoryController.Instance.IsRentableInventoryCard(InventoryController.Instance.FindCard("trail_10")!));
        }
    }

    [Fact]
    public void What_a_newer_catalogue_brings_is_new_for_a_day_until_it_has_been_looked_at()
    {
        var inventory = InventoryController.Instance;
        string[] New() => [.. inventory.GetOrders(InventoryCardType.FRAME).Where(card => card.isNew).Select(card => card.assetId)];
        // The first frame that isn't owned plays the newcomer to the catalogue, and known holds
        // the view names of the other unowned ones. Were there none, added would be null and the
        // test would fail.
        var (added, known) = inventory.GetOrders(InventoryCardType.FRAME).FindAll(card => !card.IsOwned) is [var first, .. var others]
            ? (first, others.ConvertAll(card => card.Item.viewName))
            : default;
        // To newcomers everything is new, and nothing says so.
        inventory.PrepareNewItemData(InventoryCardType.FRAME, known, isPackedConfiguration: false);
        Assert.Empty(New());
        ApplicationController.Instance.isFirstLaunch = false;
        inventory.PrepareNewItemData(InventoryCardType.FRAME, [.. known, added.Item.viewName], isPackedConfiguration: false);
        Assert.Equal([added.assetId], New());
        // It's written beside the game.
        var file = ConfigurationController.PathOf("FrameNewConfiguration", "1");
        Await(() => File.Exists(file) && File.ReadAllText(file).Contains(added.Item.viewName));
        // Also when the game has begun anew: the catalogue is read once.
        BeginAnew();
        // Beginning anew makes another controller. New reads this variable, so it asks the new one
        // from here on.
        inventory = InventoryController.Instance;
        Assert.Equal([added.assetId], New());
        inventory.See(inventory.GetOrders(InventoryCardType.FRAME));
        Assert.Empty(New());
        // Whoever gets it later is told so.
        Service<Database>().Change(() => Service<Items>().Add(Player.Pid, Catalogue.Shipped.Find("frame", added.assetId)!));
        FetchReceipt();
        Assert.Equal([added.assetId], New());
    }

    [Fact]
    public void What_clips_lend_is_said_in_the_lobby_until_the_player_has_looked()
    {
        var inventory = InventoryController.Instance;
        Await(() => UserController.Instance.ExtendedUserDataFetchComplete);
        // The store's gift goes first.
        Assert.Null(inventory.RentToolTip());
        StoreController.Instance.OnStoreVisited();
        Assert.StartsWith("ltv_dice_", inventory.RentToolTip()!.Id);
        Open();
        Assert.Null(inventory.RentToolTip());
        Assert.True(play.Find("NONE")!.GetComponent<Toggle>()!.IsOn);
    }

    [Fact]
    public void Whoever_has_watched_all_clips_has_the_thing_for_a_while()
    {
        var inventory = InventoryController.Instance;
        // The offers as a login would tell them: dice 4 ran out an hour ago, dice 6 is announced
        // for after it, and pawn 12 needs a single clip.
        var told = new InventoryLogin
        {
            ltvOffer = new() { ltvDicePack = Pack("4", -1), futureLtvDicePack = Pack("6", 1) },
            newltvOffer = new() { Pawn = new() { ["12"] = new() { MaxAdsCount = 1, RentalTime = 60_000 } } },
        };
        inventory.OnLogin(new() { Node = Told(told) });
        // The first offer is over; the one that was announced has taken its place.
        Assert.Equal(["6", "12"],
            new[] { InventoryCardType.DICE, InventoryCardType.FRAME, InventoryCardType.PAWN }.Select(inventory.GetLtvRentCard).OfType<InventoryCardInfo>()
                .Select(card => card.assetId));
        foreach (var (type, clips) in new[] { (InventoryCardType.DICE, 2), (InventoryCardType.PAWN, 1) })
        {
            var card = inventory.GetLtvRentCard(type)!;
            var left = clips;
            // Stops early if the loan is gone before all clips are watched. For the dice left goes
            // 2, 1, 0. A loan that ended too soon would leave it above 0, and one that asked for
            // more clips would still be there afterwards.
            for (; left > 0 && inventory.LoanForClips(card) is { } loan; left--) inventory.DecreaseLtvProgressLeft(card, loan, askedAt: null);
            Assert.Equal((0, null, true), (left, inventory.LoanForClips(card), RentItemController.Instance.AssetInRentPeriod(card.Kind, card.assetId)));
        }

        static LtvPack Pack(string id, int hours) => new()
        {
            viewName = id, assetId = id, amount = 2, RentalTime = 60_000,
            offerExpiry = $"{Clock.UtcNow.AddSeconds(DuzuCache.ServerSecondsAhead).AddHours(hours):O}",
        };
        static JSONNode Told(InventoryLogin login)
        {
            var node = JSONNode.Object();
            node.AddPart(login);
            return node;
        }
    }

    [Fact]
    public void Who_watches_the_next_clip_before_the_last_is_answered_sees_it_to_its_end_and_has_both()
    {
        var inventory = InventoryController.Instance;
        var card = inventory.GetLtvRentCard(InventoryCardType.DICE)!;
        // At least three clips are needed, so that after two the loan is still unfinished and its
        // Watched can be read.
        Assert.InRange(inventory.LoanForClips(card)!.Clips, 3, 9);
        // Plays one clip to its end and collects. What meanwhile does happens while the clip is
        // on, and the clip must still be on top afterwards.
        void Watch(Action meanwhile)
        {
            InventoryAdsController.TriggerAd(card);
            meanwhile();
            stage.Advance(6);
            Assert.True(PopupController.Instance.IsOnTop(PopupController.Instance.GetPopup(POPUPS.HOUSE_AD_POPUP, true)!));
            play.Tap(PopupController.Instance.GetPopup(POPUPS.HOUSE_AD_POPUP, true)!.Descendants(false).First(part => part.Name == "CollectButton"));
            Await(() => !IsShown(POPUPS.HOUSE_AD_POPUP));
            stage.Advance(1);
        }
        var late = Delay(AdsController.Reward);
        Watch(() => { });
        Await(() => late.IsGiven);
        Watch(() =>
        {
            // The first clip's answer comes in the middle of the second clip. It's counted at once
            // but must not close the window.
            late.Arrive();
            Await(() => inventory.LoanForClips(card)!.Watched == 1);
        });
        Await(AllIsAnswered);
        Assert.Equal(2, inventory.LoanForClips(card)!.Watched);
    }

    /// <summary>The next level costs 1500 coins, and the one after it 6000.</summary>
    [Fact]
    public void Nobody_pays_for_another_level_than_the_one_they_were_asked_about()
    {
        var die = Catalogue.Shipped.Find("dice", "22")!;
        backend.Database.Change(() =>
        {
            // Makes 10,000 coins, enough for both levels: 1500 + 6000 = 7500.
            Service<Purses>().Add(Player.Pid, "test", coins: 5000);
            Service<Items>().Add(Player.Pid, die);
            Service<Items>().AddFragments(Player.Pid, die, 30);
        });
        FetchReceipt();
        ActionShowAssetPreviewPopup.Create(InventoryCardType.DICE, die.Id).RunAction();
        Await(() => IsShown(POPUPS.ASSET_PREVIEW_POPUP));
        stage.Advance(1);
        Tap("UpgradeButton");
        Assert.Contains(play.Texts, text => text.Contains("1,500", StringComparison.Ordinal));
        // The level is bought from elsewhere while this window still asks for 1500. The tap that
        // follows must not buy the third level for 6000.
        DoElsewhere("/user/assetUpgrade", new UpgradeAsset { assetType = "dice", assetId = die.Id });
        Tap("PrimaryButton");
        ReadChange();
        // Only the purchase from elsewhere has been paid: 10,000 - 1500 = 8500, and the die is at
        // level 2.
        Assert.Equal((2, 8500), (Service<Items>().Levels(Player.Pid)["dice"][die.Id], Service<PlayerStore>().Find(Player.Pid)!.Coins));
        Assert.Contains("6,000", play.Texts);
        Tap("UpgradeButton");
        Tap("PrimaryButton");
        Await(() => InventoryController.Instance.GetAssetLevel("dice", die.Id) == 3);
        // This time the player was asked about 6000 and agreed: 8500 - 6000 = 2500.
        Assert.Equal(2500, Service<PlayerStore>().Find(Player.Pid)!.Coins);
    }

    /// <summary>A keeper makes the next level, or a loan, dearer while somebody looks at it.</summary>
    [Theory]
    [InlineData("UpgradeButton", "upgrades", "\"quantity\": 1500", "\"quantity\": 1700", "1,700")]
    [InlineData("RentButton", "rentals", "\"maxLvl\": 9, \"amt\": 600", "\"maxLvl\": 9, \"amt\": 700", "700")]
    public void Who_sees_an_old_price_pays_nothing_and_sees_the_new_one(string button, string file, string from, string to, string price)
    {
        var id = button == "UpgradeButton" ? "22" : "16";
        backend.Database.Change(() =>
        {
            // A loan needs nothing prepared. A level needs the die itself and pieces for it.
            if (button != "UpgradeButton") return;
            var die = Catalogue.Shipped.Find("dice", id)!;
            Service<Items>().Add(Player.Pid, die);
            Service<Items>().AddFragments(Player.Pid, die, 30);
        });
        FetchReceipt();
        ActionShowAssetPreviewPopup.Create(InventoryCardType.DICE, id).RunAction();
        Await(() => IsShown(POPUPS.ASSET_PREVIEW_POPUP));
        stage.Advance(1);
        // The new price must not be on show yet, or finding it later would prove nothing.
        Assert.DoesNotContain(price, play.Texts);
        // The text to replace has to match the shipped file to the letter. If it doesn't, nothing
        // changes and the new price never appears.
        SetContent(file, QuietDays.Shipped(file).Replace(from, to));
        Tap(button);
        Tap("PrimaryButton");
        ReadChange();
        Await(() => play.Texts.Contains(price));
        Assert.Equal(5000, Service<PlayerStore>().Find(Player.Pid)!.Coins);
        Tap(button);
        Tap("PrimaryButton");
        // The second try is paid at the new price: 5000 - 1700 = 3300 for the level, or 5000 - 700
        // = 4300 for the loan.
        Await(() => Service<PlayerStore>().Find(Player.Pid)!.Coins == 5000 - int.Parse(price.Replace(",", "")));
    }

    /// <summary>The same pieces can be had several times.</summary>
    [Fact]
    public void Pieces_can_be_bought_again_after_a_lost_answer()
    {
        // Despite its name, the first value is the key of the inner entry, and FindCard takes it
        // as the key of a card. Only pieces that may be bought more than once will do.
        var (rarity, thing) = InventoryController.Instance.fragmentOnStoreConfig.fragments.SelectMany(rarity => rarity.Value)
            .First(thing => thing.Value.maxOpenCount > 1);
        var card = InventoryController.Instance.FindCard(rarity)!;
        backend.Database.Change(() => Service<Purses>().Add(Player.Pid, "test", coins: 100_000, cash: 1000));
        FetchReceipt();
        void Buy()
        {
            Log.Watch(InventoryController.Instance.BuyFragments(AnyButton, card, thing));
            stage.Advance(1);
            Tap("PrimaryButton");
        }
        int Pieces() => Service<Items>().Fragments(Player.Pid).GetValueOrDefault(card.Kind)?.GetValueOrDefault(card.assetId) ?? 0;
        // The server sells the pieces, but the client doesn't hear of it.
        GoUnheard("/payment/purchaseWithGameCurrencyNew", Buy);
        var (first, paid) = (Pieces(), Service<PlayerStore>().Find(Player.Pid)!);
        card = InventoryController.Instance.FindCard(rarity)!;
        // These are paid for, and seen now.
        Buy();
        Await(() => IsShown(POPUPS.NEW_STORE_REWARD_POPUP));
        var now = Service<PlayerStore>().Find(Player.Pid)!;
        // The second try must bring the first purchase to light and not make another, so pieces,
        // coins and cash are all as they were.
        Assert.Equal((first, paid.Coins, paid.Cash), (Pieces(), now.Coins, now.Cash));
        Tap("CollectButton");
        Assert.Equal($"{first} / {card.MaxFragments}", play.Text("InventoryFragmentsText"));
        PopupController.Instance.HideAllActivePopups();
        Buy();
        // Only now is it a purchase of its own. That first is above 0 shows that the unheard one
        // had really been carried out.
        Await(() => Pieces() > first && first > 0);
    }

    /// <summary>From level 10 on a loan costs twice as much.</summary>
    [Fact]
    public void Nobody_pays_more_for_a_loan_than_they_were_asked()
    {
        var die = RentItemController.Rentable.First(card => card.type == InventoryCardType.DICE && InventoryController.Instance.LoanForClips(card) == null);
        ActionShowAssetPreviewPopup.Create(die.type, die.assetId).RunAction();
        Await(() => IsShown(POPUPS.ASSET_PREVIEW_POPUP));
        stage.Advance(1);
        Tap("RentButton");
        // Raises the level on the server while the window still asks for 600 coins. The tap must
        // then cost nothing and bring up the new price, 2 × 600 = 1200.
        Levels.Reach(backend, 10);
        Tap("PrimaryButton");
        ReadChange();
        Assert.Equal(5000, Service<PlayerStore>().Find(Player.Pid)!.Coins);
        Await(() => play.Texts.Contains("1,200"));
    }
}
