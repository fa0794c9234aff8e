namespace Duzu;

/// <summary>The board was reset: steps that animate it are void.</summary>
public sealed class ResetBoardEventArgs : EventArgs;
