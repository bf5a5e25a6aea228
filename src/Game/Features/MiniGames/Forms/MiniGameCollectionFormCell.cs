namespace Vantry.Game;

/// <param name="IsOpening">Whether the game can be played today.</param>
public sealed record MiniGameCollectionFormAdapterCellModel(DRMiniGameHouse DRMiniGameHouse, bool IsOpening);

/// <summary>The box of a game. It is closed on some days.</summary>
public sealed class MiniGameCollectionFormCell : Button
{
    private static readonly SKColor[] s_Colors =
    [
        .. new uint[] { 0xF58F8F, 0x8CCB7A, 0xB9A0EE, 0xF2A36B, 0xF6C35B, 0x7FC8E8, 0x6FCFC0 }.Select(static color => Colors.Rgb(color)),
    ];

    private readonly Surface m_Box;
    private readonly Image m_ImgIcon;
    private readonly Text m_TxtName;
    private readonly Text m_TxtDesc;
    private readonly Text m_TxtOpeningTime;
    private readonly UINode m_Lock;
    private readonly UINode m_RedDotParent;
    private MiniGameCollectionFormAdapterCellModel? m_Model;
    private int m_RedDotId;

    public MiniGameCollectionFormCell(Action onClick)
        : base("Content")
    {
        this.Sized(318, 196);
        m_Box = Add(new Surface("GameBox", GameHouseSurfaces.GameBox, 14).Stretched());
        m_ImgIcon = Add(new Image().Sized(112).AtAnchor(0, 1, 20, -20));
        m_TxtDesc = Add(Ui.Paragraph("", Role.Tiny).Sized(154, 112).AtAnchor(1, 1, -20, -20));
        m_TxtDesc.Color = Theme.Ink;
        m_TxtName = Add(new Text().Sized(280, 38).AtAnchor(0.5f, 0, 0, 15));
        // The days on which the game is open are shown in place of its description.
        m_TxtOpeningTime = Add(Ui.Paragraph("", Role.Note, 0.5f).Sized(160, 112).AtAnchor(1, 1, -18, -20));
        m_Lock = Add(Ui.Padlock(46).AtAnchor(0, 1, 96, -88));
        m_RedDotParent = Add(Ui.Box(26, 26).AtAnchor(1, 1, 4, 4));
        Clicked += () =>
        {
            if (m_Model?.IsOpening == true)
            {
                onClick();
            }
        };
    }

    /// <param name="scope">The form's scope, with which the red dot closes.</param>
    public void Show(MiniGameCollectionFormAdapterCellModel model, Scope scope)
    {
        m_Model = model;
        var row = model.DRMiniGameHouse;
        var color = s_Colors[((int)row.ID - 1) % s_Colors.Length];
        m_Box.Color = model.IsOpening ? color : Theme.Off;
        m_ImgIcon.Sprite = Sprites.Get($"PackageMiniGameBig/yxhj_xyx_{(int)row.ID}");
        m_ImgIcon.Alpha = model.IsOpening ? 1 : 0.6f;
        m_TxtName.Style = new TextStyle(28, SKColors.White) { Outline = m_Box.Color.Darken(0.6f), Align = 0.5f };
        m_TxtName.Value = Texts.Get(row.KeyName);
        m_TxtDesc.Value = Texts.Get(row.KeyDesc);
        m_TxtOpeningTime.Value = Texts.Get(row.OpenDesc);
        m_TxtDesc.ActiveSelf = model.IsOpening;
        m_TxtOpeningTime.ActiveSelf = !model.IsOpening;
        m_Lock.ActiveSelf = !model.IsOpening;
        GameEntry.UISubView.TryCloseUISubView(m_RedDotId);
        m_RedDotId = scope.OpenUISubView(
            UISubViewId.CommonRedDotUI,
            new CommonRedDotUIParam(m_RedDotParent, $"{MiniGameMgr.RedDotName_NewMiniGame}.{row.ID}")
            {
                StartNode = MiniGameMgr.Instance.RedDot,
            }
        );
    }
}
