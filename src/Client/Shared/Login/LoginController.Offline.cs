namespace Duzu;

// Playing without the server, or before it answers.
public sealed partial class LoginController
{
    /// <summary>Whether the device knows the player.</summary>
    private static bool CanLoadOfflineBlob() => DuzuCache.Pid != "";

    /// <summary>Hands the remembered record on as if the server had answered.</summary>
    private void InitiateOfflineLogin(LoginModes mode)
    {
        if (OfflineDocController.Instance.GenerateFakeUserResponse(force: mode == LoginModes.LOGIN_OFFLINE) is not { } document) return;
        TW.StatsController.CountV2("debug", 1, "user_load", "simulation");
        _ = OnUserGetComplete(new() { Success = true, Payload = document });
    }
}

/// <summary>Makes a server's answer out of the record that the device remembers.</summary>
public sealed class OfflineDocController : AbstractController<OfflineDocController>
{
    /// <param name="force">Whether a new offline player is made when nobody is remembered.</param>
    public UserGetResponse? GenerateFakeUserResponse(bool force)
    {
        var model = DuzuCache.UserModel == "" ? null : UserModel.FromJson(DuzuCache.UserModel);
        if (model == null && force) model = UserController.Instance.BuildOfflineUserModel();
        return model == null ? null : new() { user = model.GenerateFakeUserResponse(), OfflineUser = true };
    }
}
