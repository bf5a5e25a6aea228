using MergeItem;
using COORD = CommonMap.COORD;

namespace Vantry.Game;

/// <summary>Offers the copy that stands in a glass pot.</summary>
public sealed class GlassPotForm : UGuiForm
{
    private const int c_Diamonds = 3, c_ForDiamonds = 1;
    private UINode m_Picture = null!;
    private Text m_Name = null!, m_Time = null!;
    private FaceButton m_Unlock = null!;
    private GlassPotEntity? m_Pot;

    private static string NameOfJar => GameResourceMgr.GetResourceName(GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.CopyJarID);

    protected override UINode Build() => PopUp(Ui.Window(NameOfJar, 560, 480, Ui.Column(
        Ui.Box(0, 150).As(out m_Picture),
        Ui.Text("", Role.Heading, 0.5f).As(out m_Name),
        Ui.Text("", Role.Note, 0.5f).As(out m_Time),
        Ui.Spacer(),
        Ui.Button("", Theme.Buy, OnUnlock, "Item/Currency/3").As(out m_Unlock, "BtnUnlock").Sized(0, 72)), Close).At(0.5f, 0.5f));

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Pot = (GlassPotEntity)userData!;
        var content = m_Pot.ContentItemDef!;
        WhileOpen.OpenUISubView(UISubViewId.CommonEntityUIItem, new CommonEntityUIItemParams
        {
            ConfigId = content.ID, Parent = m_Picture, IsShowQualityBg = true
        });
        m_Name.Value = content.Name;
        m_Unlock.Label = content.CopyCost.ToString(CultureInfo.InvariantCulture);
        WhileOpen.Subscribe<GameTimerTickingEventArgs>(_ => ShowTime());
        ShowTime();
    }

    private void ShowTime()
    {
        m_Time.Value = TimeUtility.FormatNowLeftTime_DayCh(m_Pot!.ExpireTime);
        if (!TimeUtility.JudgeTime(m_Pot.ExpireTime))
        {
            Close();
        }
    }

    private void OnUnlock()
    {
        var (pot, content) = (m_Pot!.MergeItemCtrl!, m_Pot.ContentItemDef!);
        if (pot.IsAboutToDie || !GameResourceMgr.SatisfyResourceNum(c_Diamonds, content.CopyCost, true))
        {
            return;
        }
        // The jar's own land is free for what was in it.
        var land = pot.MetaTile!;
        land.Vacate(pot);
        var place = TileMgr.Instance.GetNearbyEmptyMetaTile(land, -1, content.W, content.H);
        land.OccupyTile(pot);
        pot.IsAboutToDie = true;
        place?.SubscribeMetaTile();
        var hints = new OperationResourceParams { SubscribeMetaTiles = place == null ? [] : [place], ItemStartPos = land.Center };
        GameEntry.WebSocket.SendAsync(new C_UNLOCK_COPY_ITEM
        {
            Token = UserDataManager.Instance.GetToken(), Type = c_ForDiamonds,
            BeforeCoord = new COORD { X = land.CoordXLowerLeft, Y = land.CoordYLowerLeft },
            AfterCoord = place == null ? null : new COORD { X = place.CoordXLowerLeft, Y = place.CoordYLowerLeft },
            OperationCode = GameEntry.Operation.Keep(hints)
        }, ProtoCheckType.CallBackType, () =>
        {
            place?.UnsubscribeMetaTile();
            pot.IsAboutToDie = false;
        });
        Close();
    }
}
