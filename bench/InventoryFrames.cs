/*
 * Times how a popup with a long list opens and scrolls, by driving a DrawnScreen frame by frame.
 * Run sets up a user with many friends, lets Fill stretch the dice configuration to the same
 * number, opens the popup twice, and then scrolls its list to the end and back. The data must be
 * in place before the popup first opens. The second opening stays up, because the scrolling needs
 * its list.
 */
using System.Diagnostics;

/// <summary>
/// "dotnet run -c Release --project bench -- inventory [300] [720x1280]", or "store" or "friends" in place of
/// "inventory": opens that popup with the given number of things and scrolls from end to end, drawn on the processor
/// at the size of a window. Says how long it takes to open and what the frames cost.
/// </summary>
public static class InventoryFrames
{
    /// <summary>
    /// Compiled fully at once, so that no recompiling of the loops falls into a measured frame.
    /// </summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public static int Run(string place, int things, string size)
    {
        using var screen = new DrawnScreen(size);
        var stage = screen.Stage;
        stage.Advance(1);
        var user = new UserModel();
        user.userData_.pid = "me";
        UserController.Instance.SetCurrentUser(user);
        Fill(ConfigurationController.Instance.DiceConfiguration, things);

        foreach (var i in Enumerable.Range(1, things))
        {
            user.MyFriends.AddInGameFriendPid($"{i}");
            user.MyFriends.AddFriend(new() { Pid = $"{i}", Name = $"Friend {i}", SnAvatarId = i % 16 + 1 });
        }

        var popup = place switch { "store" => POPUPS.STORE_POPUP_NEW, "friends" => POPUPS.FRIENDS_POPUP_V2, _ => POPUPS.INVENTORY_POPUP_V2 };
        AbstractAction open = place == "inventory" ? ActionShowInventoryPopup.Create(InventoryCardType.DICE) : ActionShowPopup.Create(popup);

        // As the lobby does.
        ActionShowInventoryPopup.Prepare();
        Views.Prepare("Popups/Lobby/BuyPopup_New");
        // What any first popup costs is another matter.
        ActionShowGenericPopup.Create("CONFIRM_TOKEN", "CONFIRM_TOKEN").RunAction();
        for (var i = 0; i < 60; i++) screen.Draw();
        PopupController.Instance.HideAllActivePopups();
        for (var i = 0; i < 60; i++) screen.Draw();
        foreach (var time in new[] { "the first time", "again" })
        {
            var start = Stopwatch.GetTimestamp();
            open.RunAction();
            while (!PopupController.Instance.IsActive(popup)) screen.Draw();
            // One more frame belongs to the time, so that it covers a frame in which the popup is
            // active from the start.
            screen.Draw();
            Console.WriteLine($"opened {time}: {Stopwatch.GetElapsedTime(start).TotalMilliseconds:0} ms");
            for (var i = 0; i < 30; i++) screen.Draw();
            if (time != "again") PopupController.Instance.HidePopup(PopupController.Instance.GetPopup(popup, true));
            for (var i = 0; i < 30; i++) screen.Draw();
        }

        var list = PopupController.Instance.GetPopup(popup, true)!.GetComponentInChildren<CellList>()!;
        Console.WriteLine($"at rest: {Enumerable.Range(0, 120).Select(_ => screen.Draw()).Average():0.0} ms a frame");
        foreach (var way in new[] { "down, new pictures", "up again" })
        {
            // The 5 goes with the 300 frames below: 300 steps of 1/60 s are five seconds.
            list.ScrollTo(way == "up again" ? 0 : list.Count - 1, 5);
            // Sorted, so that costs[297] has 297 of the 300 frames before it and costs[^1] is the
            // slowest.
            var costs = Enumerable.Range(0, 300).Select(_ => screen.Draw()).Order().ToArray();
            Console.WriteLine($"{things} things, {way}: {costs.Average():0.0} ms a frame, 99 of 100 below {costs[297]:0.0}, the slowest {costs[^1]:0.0}");
        }
        return 0;
    }

    private static void Fill(DiceConfiguration dice, int things)
    {
        // Repeats the dice that are there under new ids: if there were ten, number 13 would get
        // the name and picture of the fourth. The old array is read until the new one is complete,
        // and must hold at least one.
        dice.Dices = [.. Enumerable.Range(0, things).Select(i => dice.Dices[i % dice.Dices.Length] is var die
            ? new DiceInfo { id = $"{i}", name = die.name, inventoryImageName = die.inventoryImageName }
            : null!)];
        // The ids count from 0 as those of the dice do, so pack 7 names asset 7.
        dice.DicePacks = [.. Enumerable.Range(0, things).Select(i => new DicePackInfo
        {
            id = $"{i}", assetId = $"{i}", purchaseInfo = dice.DicePacks[i % dice.DicePacks.Length].purchaseInfo,
        })];
        dice.Orders = [new() { Id = "default", Orders = [.. dice.DicePacks.Select(pack => pack.id)] }];
        // Comes last, so that it works on the replaced arrays.
        dice.Initialize();
    }
}
