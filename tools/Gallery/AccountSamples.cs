/*
 * Shows the views for signing in, linking accounts and choosing between them with invented
 * players. A sample names its view, and Fill first puts the state into the cache, the controllers
 * or the models, then starts the popup, which finds that state there. LinkedAccountsSample.SignIn
 * does this for several samples. The controllers are shared instances, so what one sample sets
 * stays until another sets it anew.
 */
namespace Gallery;

/// <summary>The sign-in screen after the player has signed out.</summary>
internal sealed class SignInSample : ISample
{
    public string View => "Scenes/LoadingScene";

    public void Fill(SceneObject view)
    {
        (DuzuCache.Language, DuzuCache.LoginRewards) = (Languages.ENGLISH, new() { ["google"] = "coins 2500", ["facebook"] = "cash 15" });
        (DuzuCache.CanShowLoginAdoptionIncentive, DuzuCache.PacWinnerName) = (true, "Wilhelmina Applewood");
        LoginController.Instance.AskHowToSignIn();
    }
}

internal sealed class GuestsSample : ISample
{
    public string View => "Popups/Loading/GuestsPopup";

    /// <summary>
    /// The list's position decides what differs: guest 0 has begun to delete the account, and the
    /// avatars are 1, 4 and 7. Names are the dictionary's keys, so they must differ. The tag in the
    /// second one is left open and would show if names were taken for markup.
    /// </summary>
    public void Fill(SceneObject view) => view.GetComponent<GuestsPopup>()!.Init(
        new[] { "Guest427", "<b>Marmalade of Apfel", "Asha" }.Index().ToDictionary(guest => guest.Item, guest =>
        {
            var player = new UserModel { DeleteAccountStarted = guest.Index == 0 };
            player.SetOfflineData($"{guest.Index}", guest.Item);
            player.SetSnAvatarId(3 * guest.Index + 1);
            return player;
        }));
}

internal sealed class LinkedAccountsSample : ISample
{
    public string View => "Popups/Lobby/LoginAccount/ALLinkProgressPopup";

    public void Fill(SceneObject view)
    {
        // With these two linked, apple is the one provider in the order that is still open.
        SignIn(""" "google", "facebook" """);
        SnapUserMigrationController.Instance.ParseMigrationData(JSONNode.Parse("""{ "attemptsLeft": 5 }"""));
        view.GetComponent<LinkProgressPopup>()!.OnPopupEnable();
    }

    /// <summary>Links some of the player's accounts, and offers rewards for linking the others.</summary>
    public static void SignIn(string linked = """ "google" """)
    {
        // The parameter goes into the array as it is, so it must be quoted names with commas
        // between them. By default google is linked, which leaves apple with reward 1, 2500 coins,
        // and facebook with reward 2, 15 cash.
        var told = JSONNode.Parse($$"""
            { "linkedProviders": [{{linked}}], "rewardedProviders": ["google"], "friendSync": { "provider": "facebook", "state": 0, "reward": { "cash": 10 } },
              "loginAccountConfig": { "version": 1, "providerOrder": { "defaultOrder": ["google", "apple", "facebook"] },
              "linkReward": { "providers": { "apple": { "rewardIds": [1] }, "facebook": { "rewardIds": [2] } }, "allRewards": { "1": { "coins": 2500 }, "2": { "cash": 15 } } },
              "nudges": { "rewardIds": [1], "playerCount": "2.1M+" } } }
            """);
        ExperimentController.Instance.AddExperiment(ExperimentNames.TK_AUTH_LINK_SETUP, 2);
        // One answer serves twice: its config part is applied first, then the whole is read as the
        // response with the linked providers.
        LoginAccountController.Instance.ApplyLoginAccountConfig(told["loginAccountConfig"]);
        LoginAccountController.Instance.Take(Records.Read<LoginAccountResponse>(told));
    }
}

internal sealed class AccountChoiceSample : ISample
{
    public string View => "Popups/Lobby/LoginAccount/ALLinkProgressConflictPopup";

    /// <summary>
    /// A guest of level 2 with 5,200 coins meets an account of level 24 with 1,284,500. The
    /// conflicts are expected as JSON, so the record is turned into a node first.
    /// </summary>
    public void Fill(SceneObject view) => view.GetComponent<LinkProgressConflictPopup>()!.Init(new() { provider = "google" },
        new()
        {
            currentAccount = new() { pid = "1", name = "Guest427", avatarId = 3, level = 2, coins = 5200, cash = 50 },
            conflicts = JSONNode.Array([Records.ToNode(new LoginAccountConflict
            {
                existingPid = "2",
                existingAccount = new() { pid = "2", name = "<b>Marmalade of Apfel", avatarId = 9, level = 24, coins = 1_284_500, cash = 430 },
            })]),
        });
}

internal sealed class AccountReminderSample : ISample
{
    public string View => "Popups/Lobby/LoginAccount/ALLinkProgressPromoPopup";

    public void Fill(SceneObject view)
    {
        LinkedAccountsSample.SignIn();
        view.GetComponent<LinkProgressPromoPopup>()!.OnPopupEnable();
    }
}

internal sealed class FriendSyncSample : ISample
{
    public string View => "Popups/Lobby/FbFriendsMigration/FBSyncRewardPopup";

    public void Fill(SceneObject view)
    {
        // The friendSync part of this sign-in, with facebook and 10 cash, belongs to what this
        // popup shows.
        LinkedAccountsSample.SignIn();
        view.GetComponent<FbSyncRewardPopup>()!.OnPopupEnable();
    }
}

internal sealed class ReconnectSample : ISample
{
    public string View => "Popups/Lobby/LoginAccount/FacebookReconnectPopup";
    public void Fill(SceneObject view) => view.GetComponent<FacebookReconnectPopup>()!.OnPopupEnable();
}

internal sealed class EarlierGameSample : ISample
{
    public string View => "Popups/Lobby/SnapPort/SnapPortDetailsPopup";

    public void Fill(SceneObject view)
    {
        SnapUserMigrationController.Instance.ParseMigrationData(JSONNode.Parse("""{ "attemptsLeft": 5 }"""));
        view.GetComponent<SnapDetailsPopup>()!.OnPopupEnable();
    }
}

internal sealed class SocialNetworkSample : ISample
{
    public string View => "Popups/Lobby/GetConnectedPopup";

    public void Fill(SceneObject view)
    {
        LinkedAccountsSample.SignIn();
        view.GetComponent<GetConnectedPopup>()!.OnPopupEnable();
    }
}
