namespace Vantry.Game;

/// <summary>The first frame: shows the first screen and applies what this device remembers.</summary>
public sealed class ProcedureLaunch : ProcedureBase
{
    private const string c_Language = "Setting.Language";

    public override bool UseNativeDialog => true;

    protected override void OnEnter(Fsm<ProcedureComponent> procedureOwner)
    {
        base.OnEnter(procedureOwner);
        GameEntry.BuiltinData.InitBuildInfo();
        InitLanguage();
        BuiltinDataComponent.InitDefaultDictionary();
        BuiltinDataComponent.InitDefaultPictures();
        GameEntry.BuiltinData.GetGameEntranceForm().ActiveSelf = true;
        SettingManager.InitSoundSettings();
    }

    protected override void OnUpdate(Fsm<ProcedureComponent> procedureOwner, float elapseSeconds, float realElapseSeconds) => ChangeProcedure<ProcedureSplash>();

    private static void InitLanguage()
    {
        var localization = GameEntry.Localization;
        localization.Language = Enum.TryParse(DataFolder.Settings.GetString(c_Language), out Language stored) && stored != Language.Unspecified
            ? stored
            : LocalizationComponent.SystemLanguage;
        GameEntry.Resource.CurrentVariant = localization.Language switch
        {
            Language.ChineseTraditional => "zh-tw",
            Language.English => "en-us",
            Language.Korean => "ko-kr",
            _ => "zh-cn"
        };
        Log.Info($"Init language settings complete, current language is '{localization.Language}'.");
    }
}

/// <summary>Chooses where the game's files come from.</summary>
public sealed class ProcedureSplash : ProcedureBase
{
    public override bool UseNativeDialog => true;

    protected override void OnUpdate(Fsm<ProcedureComponent> procedureOwner, float elapseSeconds, float realElapseSeconds) => ChangeProcedure<ProcedureLoadPackage>();
}
