namespace Duzu;

public sealed class UserFeature : Feature
{
    /// <summary>Before all others: they ask who plays.</summary>
    public override int LoginOrder => -3;
    public override void OnLogin(UserGetResponse answer) => UserController.Instance.OnOnlineLoginComplete(answer.OfflineUser);
}
