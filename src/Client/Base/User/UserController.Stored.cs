namespace Duzu;

/// <summary>The player that this device remembers.</summary>
public sealed partial class UserController
{
    public void LoadCachedUser()
    {
        var text = DuzuCache.UserModel;
        if (text.Length > 0)
        {
            user_ = UserModel.FromJson(text);
            if (user_ == null) SetAside(text);
        }
        // Nothing stored: whoever is signed out doesn't stay.
        else if (user_?.Pid != DuzuCache.Pid) user_ = null;

        if (user_ == null && DuzuCache.Pid.Length == 0) user_ = BuildOfflineUserModel();
        else if (IsUpgradeScenario() && user_ == null)
        {
            user_ = new();
            user_.BuildUserModelFromCocosCache();
            user_.Flush();
        }
    }

    private static void SetAside(string text)
    {
        TWLogger.LogException("The stored player could not be read; the text is set aside");
        DuzuCache.DamagedUserModel = text;
        DuzuCache.SaveUserModel("");
    }

    /// <summary>Whether the player comes from the client's earlier generation: the device knows a player, but nothing about them. Decided once.</summary>
    public bool IsUpgradeScenario() => isUpgrade_ ??= user_ == null && DuzuCache.Pid.Length > 0;

    public UserModel BuildOfflineUserModel()
    {
        var model = new UserModel();
        model.SetOfflineData(Utils.GenerateOfflinePid(), Utils.GenerateOfflineRandomName());
        return model;
    }

    public void UpdatePersistantUserInfo() => user_?.Flush();
}
