namespace Vantry.Game;

/// <summary>Figures of one kind in the same state may move as one.</summary>
public sealed class SpineItem : Behaviour
{
    /// <param name="typeId">Its kind.</param>
    /// <param name="forceIndependent">It always moves by itself.</param>
    /// <param name="initialStateKey">What it does at first.</param>
    public void OnRegisterItem(int typeId, bool forceIndependent, string initialStateKey)
    {
    }

    public void SetStateByAnimation(string animationName)
    {
    }
}
