namespace Duzu;

public sealed class UserFeature : Feature
{
    /// <summary>This feature comes before all others, as they ask who is signed in.</summary>
    public override int LoginOrder => -3;
    public override void OnLogin(UserGetResponse answer) => UserController.Instance.OnOnlineLoginComplete(answer.OfflineUser);
}
