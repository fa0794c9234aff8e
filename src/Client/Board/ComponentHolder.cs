namespace Duzu;

/// <summary>What the game scene offers to steps. Its object is tagged "componentHolder".</summary>
public partial class ComponentHolder : Component;
