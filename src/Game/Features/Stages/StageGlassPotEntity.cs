/*
 * Shows a jar with the copy of an item in it and a timer, and lets the player unlock the copy
 * until the time is over. OnItemInit builds the content and starts the timer, a double click opens
 * the form for the jar, and UnlockCopy asks the server for the content. IsMerging links the two
 * endings: once UnlockCopy has set it, IsClosed is false and the end of the timer no longer
 * removes the jar.
 */
using CommonMap;
using Stage;

namespace Vantry.Game;

/// <summary>A jar in a stage, with a copy of an item that a merge left in it.</summary>
public sealed class StageGlassPotEntity : StageItemEntity, IGlassPot
{
    private static readonly Vector2 s_TimerOffset = new(0, 3.4f);

    private readonly GlassPotContent m_Content = new();

    private static Tables Tables => GameEntry.ConfigTable.Tables;

    /// <summary>
    /// The content is the first entry of TapCreateAll. An empty list leads to a lookup of id 0.
    /// </summary>
    public IItemRow? ContentItemDef => Tables.GetItemRow(Ctrl.Info.TapCreateAll.FirstOrDefault()?.ConfigId ?? 0);
    public int ExpireTime => StageRules.EndOfJar(Tables, Ctrl.Info.CreateAt);
    public bool IsClosed => Available && Ctrl is { IsMerging: false };

    public override void OnDoubleClick()
    {
        base.OnDoubleClick();
        GameEntry.UI.OpenUIForm(UIFormId.GlassPotForm, this);
    }

    public override void SetLoaclPos(Vector3 pos)
    {
        base.SetLoaclPos(pos);
        m_Content.Follow(pos);
    }

    public void UnlockCopy(bool isBought)
    {
        var jar = Ctrl;
        var content = ContentItemDef!;
        var board = StageTileMgr.Instance;
        // The tile of the jar itself is free for its content.
        var land = jar.MetaTile!;
        land.Vacate(jar);
        // The jar leaves its tile just for this search and takes it back right after, so the
        // result may be the jar's own place. Null means that no place was found, and the request
        // then carries no coordinate.
        var place = board.GetNearbyEmptyMetaTile(land, -1, content.W, content.H);
        land.OccupyTile(jar);
        // The place stays subscribed while the request is under way; the reply ends that after the
        // gains are booked.
        place?.SubscribeMetaTile();
        jar.SetIsMerging(true);
        StageMapMgr.Instance.Ask<S_STAGE_UNLOCK_COPY_ITEM>(
            new C_STAGE_UNLOCK_COPY_ITEM
            {
                ItemId = jar.ItemId,
                AfterCoord = place == null ? null : new COORD { X = place.CoordXLowerLeft, Y = place.CoordYLowerLeft },
            },
            reply =>
            {
                AnalysisServerMgr.SyncAnalysisServerResourceData(
                    reply.Resource,
                    new OperationResourceParams { ItemStartPos = land.Center }
                );
                place?.UnsubscribeMetaTile();
                int diamonds = reply.Resource.ChangeCurrency?.Diamond ?? 0;
                // Spending arrives as a negative change: -20 is logged as a price of 20. With no
                // change or a gain, nothing is logged.
                if (diamonds < 0)
                {
                    ThinkingAnalyticsMgr.OpenGlassPot(content.ID, -diamonds);
                }
            }
        );
    }

    protected override void OnItemInit(ItemEntityData data)
    {
        base.OnItemInit(data);
        if (ContentItemDef is { } content)
        {
            m_Content.Show(this, content);
        }

        // The timer is shown even if the jar has no known content, so that such a jar also
        // expires.
        m_Content.ShowTimer(this, s_TimerOffset, Ctrl.Info.CreateAt, ExpireTime, OnOver);
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        m_Content.Hide(isShutdown);
        base.OnHide(isShutdown, userData);
    }

    // The copy wasn't bought in time. The server removes it, too.
    private void OnOver()
    {
        // The timer can end while an unlock request is under way. The jar then has to stay for the
        // reply.
        if (IsClosed)
        {
            StageItemMgr.Instance.RemoveItem(Ctrl, GameActionType.None, isRelease: true);
        }
    }
}
