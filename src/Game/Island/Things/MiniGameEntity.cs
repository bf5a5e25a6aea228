namespace Vantry.Game;

/// <summary>A case with small games. Each use draws one of them, and the player opens the case by playing it well.</summary>
public sealed class MiniGameEntity : MergeItemEntity
{
    /// <summary>The id of the drawn game.</summary>
    public int MiniGameId { get; private set; }

    public override void CheckClickInteractiveShowUI()
    {
        base.CheckClickInteractiveShowUI();
        if (ItemDef.TapDouble)
        {
            ShowButton("Common/Btn/Use", OffsetAbove(1.2f), static data => data.IsShowClickToUseInteractiveUI = true);
        }
    }

    public override void UseItem()
    {
        if (EnsureCanUseUp())
        {
            RandomMiniGameId();
            GameEntry.UI.OpenUIForm(UIFormId.MiniGameStartForm, this);
        }
    }

    public void RandomMiniGameId() => MiniGameId = ItemDef.MiniGameIds[Random.Shared.Next(ItemDef.MiniGameIds.Count)];

    public void OnGameOver(MiniGameRating gameRating)
    {
        if (gameRating != MiniGameRating.D && MergeItemCtrl?.TryUseUp() == true)
        {
            ItemMgr.Instance.OpenCase(ItemId, MiniGameId, gameRating);
        }
    }
}
