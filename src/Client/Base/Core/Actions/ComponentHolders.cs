namespace Duzu;

// What each scene offers to steps. The scenes' own folders, and features, add to them.
public partial class ComponentHolder : Component;
public sealed partial class LobbyComponentHolder : Component;
public partial class LoadingComponentHolder : Component;
